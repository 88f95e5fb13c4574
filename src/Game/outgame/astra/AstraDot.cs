/// <summary>A dot in the camp, which shows while the player can raise a stat with his star seeds.</summary>
public sealed class AstraDot() : CampDot(CampPinTarget.Astra)
{
    static AstraManager Astra => AstraManager.Instance;

    protected override bool IsWaiting =>
        CampUnlocks.IsAstraCampProgressUnlocked() && (Astra.CanExecuteAttackUpgrade() || Astra.CanExecuteHpUpgrade());

    protected override void Enabled()
    {
        Astra.OnAstraChanged += Look;
        UserCurrencyManager.Instance.OnStarSeedChanged += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        Astra.OnAstraChanged -= Look;
        UserCurrencyManager.Instance.OnStarSeedChanged -= Look;
    }
}
