using Engine;

/// <summary>Sometimes leaves a trap on the cell that it leaves.</summary>
public sealed class MuddyGhoulMove : Component
{
    public required Template trapObject;

    /// <summary>How often a step leaves a trap, from 0 to 1.</summary>
    public float trapRate;

    CharacterMove Feet => field ??= Object.Need<CharacterMove>();

    protected override void Enabled() => Feet.OnMoveStart += Leave;

    protected override void Disabled() => Feet.OnMoveStart -= Leave;

    void Leave(Character ghoul, Grid reached)
    {
        // One trap on a cell is enough. Beside the hero it could lie on his only way out of the next blow.
        if (
            ghoul.PrevGrid is not { } left
            || IsBesideHero(left)
            || Game.Of<IChance>().NextDouble() >= trapRate
            || left.GridCovers.Any(cover => cover is Trap)
        )
            return;
        SceneObject thing = Pool.Get(trapObject, new(left.x, left.y));
        if (!thing.Need<GridCover>().Initialize(left))
            Pool.Return(thing);
    }

    static bool IsBesideHero(Grid cell) =>
        GameManager.Instance.ActivePlayer is { ThisGrid: { } hero }
        && GridRepository.Instance.GetManhattanDistance(cell, hero) == 1;
}
