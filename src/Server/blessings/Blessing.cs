namespace Server;

/// <summary>The part of a blessing that the server needs. The game reads more from the same file.</summary>
[Folder("blessings")]
public sealed class Blessing : ContentRecord, IChecked
{
    public int itemID;

    /// <summary>The chapter whose boss unlocks the blessing; empty if no boss does.</summary>
    public string bossChapterId = "";
    public int bossStageIndex;
    public int requiredBossKillCount = 1;

    public bool IsFromBoss => bossChapterId.Length > 0;

    public void Check(ContentCheck check) => check.That(requiredBossKillCount > 0, requiredBossKillCount);
}
