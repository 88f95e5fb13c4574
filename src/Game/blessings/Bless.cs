/// <summary>The record of a blessing.</summary>
public partial class Bless : Item
{
    public BlessBuff? buffEffect;
    public BlessUnlockSource unlockSource;

    public bool IsBossBlessing => unlockSource == BlessUnlockSource.BossKill;
}

public enum BlessUnlockSource
{
    Standard = 0,
    BossKill = 1,
}
