using Engine;

/// <summary>Whoever touches it may lay his blessings anew.</summary>
public sealed class BingoRearrangeAltar : NamedFeature
{
    public required SceneObject activeVisuals;

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        activeVisuals.IsOn = true;
        return isPlaced;
    }

    public override void Interact(Player player)
    {
        if (!BingoManager.Instance.HasBlessings)
            PopupCanvasManager.Instance.ShowSystemMessage("board.nothing", SystemMessages.ShortSeconds);
        else
            PopupCanvasManager.Instance.OpenBlessRearrange();
    }
}
