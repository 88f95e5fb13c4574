using Engine;

/// <summary>Whoever touches it may lay his blessings anew.</summary>
public sealed class BingoRearrangeAltar : GridFeature, IInteractable
{
    public required SceneObject activeVisuals;

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        activeVisuals.IsOn = true;
        return isPlaced;
    }

    public void Interact(Player player) => PopupCanvasManager.Instance?.OpenBlessRearrange();
}
