/// <summary>A pot where the player gets new stamina, but not in the middle of a run.</summary>
public sealed class CookPot : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;
    public override bool IsLow => true;

    /// <summary>The pot stands in the way, so it must not open whenever somebody walks past.</summary>
    public override bool OpensInPassing => false;

    public override void Interact(Player player)
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            PopupCanvasManager.Instance.OpenSatietyChargePopup();
    }
}
