using System.Numerics;
using Engine;

/// <summary>
/// Moves its box aside in the hidden mine. There the rocks reach up to the edge of a wide window, and a rock under a
/// box couldn't be clicked.
/// </summary>
public sealed class BesideRocks : Component
{
    /// <summary>How far the box moves.</summary>
    public required Vector2 way;

    protected override void Enabled() => Follow();

    protected override void LateUpdate() => Follow();

    void Follow()
    {
        Object.Need<Box>().Shift =
            SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.StoneDaily && WhenWide.IsWide(Game.Screens)
                ? way
                : Vector2.Zero;
    }
}
