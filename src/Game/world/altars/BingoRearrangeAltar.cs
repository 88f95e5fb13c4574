using Audio.SFX;
using Engine;

/// <summary>An altar at which the hero can rearrange the blessings on his board.</summary>
public sealed class BingoRearrangeAltar : NamedFeature
{
    /// <summary>How far above the altar the answer appears, in cells.</summary>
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
        // Players look at the altar. Anywhere else they would overlook the answer and think that the altar is broken.
        Sfx.PlayAt(SfxId.UI_Error, Object.Position);
        InGameMessageManager.Instance.ShowLocalizedMessage(
            "board.nothing",
            Object,
            InGameMessageManager.Warning,
            WordsHeight
        );
    }
}
