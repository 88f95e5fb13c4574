using System.Collections;
using Engine;

/// <summary>The goal of an ice puzzle. A hero who stops on it returns to the camp.</summary>
public sealed class IcePuzzleGoal : GridCover
{
    Routine? _return;
    bool _returnRequested;

    public override bool Initialize(Grid? newGrid)
    {
        _return?.Stop();
        _returnRequested = false;
        return base.Initialize(newGrid);
    }

    public override void OnCharacterEnter(Character character)
    {
        if (
            _returnRequested
            || character is not Player { IsDie: false } hero
            || hero.ThisGrid != ThisGrid
            || !PuzzleEnd.IsPossible
        )
            return;
        _returnRequested = true;
        _return = Run(Co_Return());
    }

    public override void OnCharacterLeave(Character character) { }

    /// <summary>A hero who has reached the goal can't leave it.</summary>
    public override bool AllowsMove(Grid from, Grid to) => !_returnRequested;

    IEnumerator Co_Return()
    {
        bool isLeaving = false;
        try
        {
            yield return null;
            isLeaving = PuzzleEnd.TryGoHome();
        }
        finally
        {
            _returnRequested = isLeaving;
        }
    }
}
