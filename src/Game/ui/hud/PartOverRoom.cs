using System.Numerics;
using Engine;

/// <summary>
/// A part of the HUD that may lie over the room. It turns transparent as long as it hides the hero, a foe, a red cell,
/// an altar that waits for him, or cells to which he may have to get away in a fight. Over pots, chests, doors and what
/// else he can use it may do so, too, if less.
/// </summary>
public class PartOverRoom : Component
{
    /// <summary>How far a fighter is seen beside and above the lower left corner of his cell, in cells.</summary>
    static readonly Vector2 _body = new(1, 1.5f);

    public required Group group;

    /// <summary>What lies over the room; by default the box of this object.</summary>
    public Box? part;
    public float least = 0.3f,
        leastOverThings = 1,
        perSecond = 4;

    /// <summary>Whether its file lets clicks through wherever it lies.</summary>
    bool _isNeverPressed;

    static bool IsFight => GameManager.Instance.CurrentRoom is { HasLivingEnemies: true };

    protected Area Part => (part ?? Object.Need<Box>()).AreaOnCanvas;

    protected override void Created() => _isNeverPressed = group.letsThrough;

    protected override void LateUpdate()
    {
        Area covered = Part;
        bool hidesAltar = HidesAltar(covered),
            hides = hidesAltar || HidesFight(covered);
        // In a fight, a click there is meant for what shines through. A finger steers elsewhere.
        group.letsThrough =
            _isNeverPressed || hidesAltar || hides && IsFight && Game.Own<LastHand>().Now != Hand.Finger;
        float wanted = hides ? least
            : leastOverThings < 1 && HidesThing(covered) ? leastOverThings
            : 1,
            change = Object.Delta * perSecond;
        group.alpha += Math.Clamp(wanted - group.alpha, -change, change);
    }

    /// <summary>Whether something that covers so much of the canvas hides an altar that waits for the hero.</summary>
    internal static bool HidesAltar(in Area covered) =>
        GameManager.Instance.ActivePlayer?.exitDirectionGuide.blessingPointer.Target is { } altar
        && Hides(covered, altar);

    /// <summary>Whether it hides somebody or something as tall as he is.</summary>
    internal static bool Hides(in Area covered, SceneObject thing) =>
        thing.Game.Drawing.Camera is { } camera
        && covered.Touches(new(camera.ToCanvas(thing.Position - new Vector2(0.5f)), _body * camera.UnitsPerCell));

    /// <summary>Whether it hides a foe or a red cell.</summary>
    internal static bool HidesFoe(in Area covered)
    {
        if (
            GameManager.Instance is not { CurrentRoom: { HasLivingEnemies: true } room }
            || Game.Current.Drawing.Camera is not { } camera
        )
            return false;
        Area cells = CellsIn(covered, camera);
        if (Red.LiesIn(cells))
            return true;
        IReadOnlyList<Enemy> foes = room.SpawnedEnemies;
        for (int i = 0; i < foes.Count; i++)
            if (!foes[i].IsDie && Hides(cells, foes[i]))
                return true;
        return false;
    }

    static bool HidesFight(in Area covered) =>
        HidesFoe(covered)
        || GameManager.Instance.ActivePlayer is { } hero
            && Game.Current.Drawing.Camera is { } camera
            && CellsIn(covered, camera) is var cells
            && (Hides(cells, hero) || IsFight && HidesWayOut(cells, hero));

    /// <summary>Whether it hides a pot, a chest, a door or anything else of use.</summary>
    internal static bool HidesThing(in Area covered)
    {
        if (GameManager.Instance.CurrentRoom is null || Game.Current.Drawing.Camera is not { } camera)
            return false;
        Area cells = CellsIn(covered, camera);
        for (int x = (int)MathF.Round(cells.Least.X); x <= MathF.Round(cells.Most.X); x++)
        for (int y = (int)MathF.Round(cells.Least.Y) - 1; y <= MathF.Round(cells.Most.Y); y++)
            if (
                GridRepository.Instance.GetGridAt(x, y) is { } cell
                && (cell.GridEntity is Pot or IInteractable || cell.IsDoorway)
                && cells.Touches(new(cell.Area.Least, _body))
            )
                return true;
        return false;
    }

    static Area CellsIn(in Area covered, Camera camera) =>
        new(camera.ToWorld(covered.Least), covered.Size / camera.UnitsPerCell);

    static bool Hides(in Area cells, Character one) =>
        cells.Touches(new(one.Object.Position - new Vector2(0.5f), _body));

    /// <summary>Whether it hides a cell on which a click may be a step, or a way out of the red.</summary>
    static bool HidesWayOut(in Area cells, Player hero)
    {
        if (hero.ThisGrid is not { } cell)
            return false;
        int steps = Red.LiesOn(cell) ? 2 : 1;
        foreach (Grid near in new CellSquare(cell, steps))
            if (
                near.IsWalkable
                && GridRepository.Instance.GetManhattanDistance(cell, near) <= steps
                && cells.Touches(near.Area)
            )
                return true;
        return false;
    }
}
