/// <summary>Feeds whoever rests here, but nobody in the middle of a run.</summary>
public sealed class CookPot : NamedFeature
{
    public override BreakType FeatureBreakType => BreakType.Interact;
    public override bool IsLow => true;

    /// <summary>The pot stands where everybody walks.</summary>
    public override bool OpensInPassing => false;

    public override void Interact(Player player)
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            PopupCanvasManager.Instance.OpenSatietyChargePopup();
    }
}
