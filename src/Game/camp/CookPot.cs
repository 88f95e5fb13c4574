/// <summary>Feeds whoever rests here, but nobody in the middle of a run.</summary>
public sealed class CookPot : GridFeature, IInteractable
{
    public override BreakType FeatureBreakType => BreakType.Interact;
    public bool IsLow => true;

    public void Interact(Player player)
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            PopupCanvasManager.Instance.OpenSatietyChargePopup();
    }
}
