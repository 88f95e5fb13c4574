using System.Numerics;
using Engine;

/// <summary>The hero goes to that cell, or uses or breaks what stands there.</summary>
sealed record ClickedCell(Grid Goal) : ClickMeaning(Goal)
{
    public override bool IsBlow => false;

    /// <summary>The thing that is seen there, or the floor, maybe below the hero.</summary>
    public static ClickMeaning? Find(RoomClick click)
    {
        if (SeenThings.At(click.Seen) is { } thing && !IsFloorBehind(thing, click))
            return new ClickedCell(thing);
        return GroundAt(click) is not { } ground ? null
            : ground == click.Own ? new ClickedHero(ground)
            : new ClickedCell(ground);
    }

    /// <summary>Whether it leads out of the room.</summary>
    public static bool IsAtGate(RoomClick click) => GroundAt(click) is { IsDoorway: true };

    public override Errand ErrandOf(PlayerController steering, Glance glance) => new UseErrand(steering, Goal, glance);

    /// <summary>
    /// Whether the click is on free floor into which only the head of an altar or a person reaches. In a fight the
    /// player wants to stand there. Nobody would be of use to him now.
    /// </summary>
    static bool IsFloorBehind(Grid thing, RoomClick click) =>
        thing.GridEntity is NamedFeature
        && thing != click.Cell
        && click.Cell is { IsFree: true }
        && PlayerController.MayFight;

    /// <summary>
    /// The clicked cell, or the gate whose arch was clicked on: it reaches far into the wall above and beside it.
    /// </summary>
    static Grid? GroundAt(RoomClick click)
    {
        const int Tallest = 2;
        const float Aside = 0.6f;
        if (click.Cell is { IsWalkable: true } floor)
            return GateOver(floor) ?? floor;
        for (int below = 0; below <= Tallest; below++)
            foreach (float aside in (ReadOnlySpan<float>)[0, -Aside, Aside])
                if (GridRepository.Instance.CellAt(click.Seen + new Vector2(aside, -below)) is { IsDoorway: true } gate)
                    return gate;
        return NeighbourOf(click.Cell) ?? click.Cell;
    }

    /// <summary>
    /// What the player has just missed who clicks on that wall: a gate in a niche right above it, or an altar or person
    /// right before it. To the wall itself no way may lead, or one right round it.
    /// </summary>
    static Grid? NeighbourOf(Grid? wall)
    {
        GridRepository cells = GridRepository.Instance;
        return cells.GetUpperGrid(wall) is { IsDoorway: true } gate ? gate
            : !PlayerController.MayFight && cells.GetUnderGrid(wall) is { GridEntity: NamedFeature } thing ? thing
            : null;
    }

    /// <summary>
    /// The open way out right above that floor, which lies in its light. Once the foes are beaten there is nothing else
    /// to do there, and the gate itself keeps a hero who leaves something behind.
    /// </summary>
    static Grid? GateOver(Grid floor) =>
        !PlayerController.MayFight
        && floor is { IsFree: true, HasCovers: false }
        && GridRepository.Instance.GetUpperGrid(floor) is { } above
        && above.GridCovers.Any(static cover => cover is Portal { IsOpen: true, Type: not PortalType.ToSpecificFloor })
            ? above
            : null;
}
