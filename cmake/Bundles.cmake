# The bundles are the same for every preset, so they are packed once, beside the build folders. The packer finds out by
# itself whether anything changed.
set(BUNDLES ${PROJECT_SOURCE_DIR}/build/bundles)
add_custom_target(bundles ALL COMMAND /usr/bin/python3 -B ${PROJECT_SOURCE_DIR}/tools/pack/pack.py --out ${BUNDLES}
                  COMMENT "Packing the bundles" VERBATIM)
