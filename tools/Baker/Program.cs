return args switch
{
    ["sounds"] => SoundBake.Run(),
    _ => 0,
};
