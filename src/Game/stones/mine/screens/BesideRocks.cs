using System.Numerics;
using Engine;

/// <summary>
/// Steps aside in the mine, whose rocks reach up to the edge of a wide window: what covers them can't be dug.
/// </summary>
public sealed class BesideRocks : Component
{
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
