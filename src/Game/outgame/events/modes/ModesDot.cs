/// <summary>The dot at the special modes: one of them is new, or there is a key for one.</summary>
public sealed class ModesDot() : CampDot(CampPinTarget.EventMode)
{
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    protected override bool IsWaiting
    {
        get
        {
            bool hasClassic = ModeUnlocks.IsOpen(GameModeType.Classic),
                hasGhoul = ModeUnlocks.IsOpen(GameModeType.GoldenGhoul),
                hasStardust = ModeUnlocks.IsOpen(GameModeType.Stardust);
            return SaveLoadDataManager.Instance.SeenDungeons.HasNew(hasClassic, hasGhoul, hasStardust)
                || (hasGhoul && Purse.GoldenKey > 0)
                || (hasStardust && Purse.RootKey > 0);
        }
    }

    protected override void Enabled()
    {
        Purse.OnGoldenKeyChanged += Look;
        Purse.OnRootKeyChanged += Look;
        // One of Astra's gifts opens a mode.
        AstraManager.Instance.OnAstraChanged += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        Purse.OnGoldenKeyChanged -= Look;
        Purse.OnRootKeyChanged -= Look;
        AstraManager.Instance.OnAstraChanged -= Look;
    }
}
