using System.Numerics;
using Engine;

/// <summary>Finds the foe at whose picture the player points. Foes are taller than their cells.</summary>
static class SeenFoes
{
    /// <summary>How far beside a foe a click still means it, in cells, since foes hop about.</summary>
    const float Rim = 0.15f;

    /// <summary>The foe that is seen at that place in the world; of several the one with the nearest middle.</summary>
    public static Enemy? At(Vector2 place)
    {
        const int Near = 3;
        GridRepository cells = GridRepository.Instance;
        Enemy? found = null;
        float least = float.PositiveInfinity;
        // At the upper wall a tall foe reaches out of the room.
        foreach (Grid cell in new CellSquare(cells.CellAt(place) ?? cells.CellAt(place - new Vector2(0, Near)), Near))
        {
            if (
                cell.GridEntity is not Enemy foe
                || !RoomController.IsEnemyValidCombatTarget(foe)
                || !Covers(foe.Renderer.Bounds, place)
            )
                continue;
            float far = Vector2.Distance(place, foe.Renderer.Bounds.Middle);
            if (far < least)
                (found, least) = (foe, far);
        }
        return found;
    }

    /// <summary>
    /// The foe that is seen at that place and stays there. One that hops away would turn the hero after it, away from
    /// the mouse.
    /// </summary>
    public static Enemy? StandingAt(Vector2 place) => At(place) is { MoveSystem.IsMoving: false } foe ? foe : null;

    public static bool Covers(Area look, Vector2 place) =>
        Vector2.Distance(place, Vector2.Clamp(place, look.Least, look.Most)) <= Rim;
}
