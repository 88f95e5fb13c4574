using Audio.SFX;
using Engine;

/// <summary>An altar at which the hero may lay his blessings anew.</summary>
public sealed class BingoRearrangeAltar : NamedFeature
{
    /// <summary>In cells.</summary>
    const float WordsHeight = 0.7f;

    public required SceneObject activeVisuals;

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        activeVisuals.IsOn = true;
        return isPlaced;
    }

    public override void Interact(Player player)
    {
        if (BingoManager.Instance.HasBlessings)
        {
            PopupCanvasManager.Instance.OpenBlessRearrange();
            return;
        }
        // The answer appears above the altar, where the player looks. Elsewhere it was overlooked, and the altar seemed
        // dead.
        Sfx.PlayAt(SfxId.UI_Error, Object.Position);
        InGameMessageManager.Instance.ShowLocalizedMessage(
            "board.nothing",
            Object,
            InGameMessageManager.Warning,
            WordsHeight
        );
    }
}
