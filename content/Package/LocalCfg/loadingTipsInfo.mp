# The launcher's fixed strings, as id:text.
1:Version {0}
