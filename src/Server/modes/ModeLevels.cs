namespace Server;

/// <summary>The rewards for the levels of a special mode. The game reads more from the same file.</summary>
[Folder("modes/levels")]
public sealed class ModeLevels : ContentRecord
{
    public GameModeType mode = GameModeType.Classic;

    /// <summary>
    /// The stage of the first chapter that unlocks the mode, counted from 1; 0 if it is open from the beginning.
    /// </summary>
    public int fromStage;
    public List<ModeLevel> rows = [];
}

public sealed class ModeLevel
{
    public int level = 1;
    public List<StageReward> clearRewards = [];
}
