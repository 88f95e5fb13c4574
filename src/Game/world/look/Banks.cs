using System.Numerics;
using Engine;

/// <summary>The banks of water: each is seen only where the water ends.</summary>
public sealed class Banks : Component
{
    public required SceneObject above,
        left,
        right;

    /// <summary>By now the whole room is laid.</summary>
    protected override void Started()
    {
        above.IsOn = EndsAt(0, 1);
        left.IsOn = EndsAt(-1, 0);
        right.IsOn = EndsAt(1, 0);
    }

    bool EndsAt(int x, int y) =>
        GridRepository.Instance.CellAt(Object.Position + new Vector2(x, y))?.GridTile?.Object.GetInChildren<Banks>()
            is null;
}
