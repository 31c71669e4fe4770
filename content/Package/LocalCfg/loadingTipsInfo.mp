# The launcher's fixed strings, as id:text.
1:Version {0}
100:terms of use
101:privacy policy
102:Before you play
103:Please read and accept the {0} and the {1}.
# With 1, who refuses plays all the same.
105:0
