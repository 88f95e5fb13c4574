/// <summary>A level can be paid.</summary>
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
