using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Makes a character who steps on it slide on, cell by cell, until the ice ends or something is in the way.
/// </summary>
public sealed class IceTrap : Trap
{
    Routine? _slide;

    public override bool Spares(Character character) =>
        character is Player { walksOnIce: true } || base.Spares(character);

    /// <summary>Whether each step from that cell leads onto ice.</summary>
    internal static bool LiesAround(Grid cell)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (GridRepository.Instance.GetGridAt(cell.pos + side) is { IsFree: true } beside && !IsIce(beside))
                return false;
        return true;
    }

    protected override void OnTrapTriggeredEnter(Character character)
    {
        // A character who is sliding already comes over more ice, and that doesn't begin another slide.
        if (character.MoveSystem is not { noJumpFlag: false, isIceSlipping: false } mover)
            return;
        _slide?.Stop();
        _slide = Run(Co_Slide(character, mover));
    }

    static IEnumerator Co_Slide(Character character, CharacterMove mover)
    {
        Direction way = character.Direction;
        mover.isIceSlipping = true;
        Sfx.PlayAt(SfxId.World_Trap_Ice_SlipStart, character.Object.Position);
        try
        {
            character.Animate(CharacterAnimID.Slip, true);
            while (true)
            {
                // The step onto this cell ends first.
                while (character is { IsAlive: true, IsDie: false, CurrentState: not CharacterState.Idle })
                    yield return null;
                if (FindNext(character, way) is not { } next)
                    break;
                character.Direction = way;
                bool hasArrived = false;
                if (!SlideTo(character, mover, next, () => hasArrived = true))
                    break;
                while (!hasArrived && character is { IsAlive: true, CurrentState: CharacterState.Moving })
                    yield return null;
                if (!hasArrived)
                    break;
            }
        }
        finally
        {
            mover.noJumpFlag = mover.isIceSlipping = false;
            if (character.IsAlive)
                character.Animate(CharacterAnimID.Slip, false);
        }
    }

    /// <summary>The cell to which the ice carries the character; null when the slide ends here.</summary>
    static Grid? FindNext(Character character, Direction way) =>
        character is { IsAlive: true, IsDie: false, ThisGrid: { } from }
        && IsIce(from)
        && Character.Ahead(from, way) is { IsWalkable: true } next
        && !next.HasMainObject()
            ? next
            : null;

    static bool SlideTo(Character character, CharacterMove mover, Grid next, Action onComplete)
    {
        if (character is Player hero)
            return hero.PerformSlipAction(next, onComplete);
        mover.noJumpFlag = false;
        if (
            !character.PerformMoveAction(
                next,
                () =>
                {
                    character.Animate(CharacterAnimID.Move, false);
                    character.Animate(CharacterAnimID.Slide, true);
                },
                onComplete
            )
        )
            return false;
        // An enemy can't act while it slides.
        mover.noJumpFlag = true;
        return true;
    }

    static bool IsIce(Grid cell)
    {
        foreach (GridCover cover in cell.GridCovers)
            if (cover is IceTrap { IsAlive: true })
                return true;
        return false;
    }
}
