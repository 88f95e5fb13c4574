using Engine;

/// <summary>The dot at the special modes: one of them is new, or there is a key for one.</summary>
public sealed class ModesDot() : CampDot(CampPinTarget.EventMode)
{
    protected override bool IsWaiting =>
        SaveLoadDataManager.Instance.SeenDungeons.HasNew(
            SeenDungeons.All.Where(static mode => ModeUnlocks.IsOpen(mode))
        ) || SpecialMode.All.OfType<KeyMode>().Any(static mode => mode.IsOpen && EventModeData.KeysFor(mode.Type) > 0);

    protected override void Enabled()
    {
        Game.Own<ModeKeys>().Changed += Look;
        // One of Astra's gifts opens a mode.
        AstraManager.Instance.OnAstraChanged += Look;
        base.Enabled();
    }

    protected override void Disabled()
    {
        Game.Own<ModeKeys>().Changed -= Look;
        AstraManager.Instance.OnAstraChanged -= Look;
    }
}
