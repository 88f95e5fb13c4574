namespace Server;

/// <summary>A blessing, as far as the server counts with it. The game reads more from the same file.</summary>
[Folder("blessings")]
public sealed class Blessing : ContentRecord, IChecked
{
    public int itemID;

    /// <summary>Empty unless it is won from the boss of a stage.</summary>
    public string bossChapterId = "";
    public int bossStageIndex;
    public int requiredBossKillCount = 1;

    public bool IsFromBoss => bossChapterId.Length > 0;

    public void Check(ContentCheck check) => check.That(requiredBossKillCount > 0, requiredBossKillCount);
}
