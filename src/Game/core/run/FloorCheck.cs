using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Asks the server, while the hero leaves his floor, whether his run may go on. Only a run that has ended on another
/// device stops him; a missing connection doesn't.
/// </summary>
sealed class FloorCheck
{
    const float LongestWaitSeconds = 1,
        LongestAnswerSeconds = 20;
    const string Caller = "GameManager.Checkpoint";

    readonly GameManager _game;
    readonly int _next;

    /// <summary>
    /// Whether the hero waits under the cover until the server has answered, however long that takes.
    /// </summary>
    readonly bool _isPatient;
    Task<bool?> _told;

    public FloorCheck(GameManager game, int next, bool isPatient)
    {
        _game = game;
        _next = next;
        _isPatient = isPatient;
        _told = Ask();
    }

    /// <summary>
    /// Servers that take one report for a whole run aren't asked, unless the run may have ended elsewhere.
    /// </summary>
    public static bool IsNeeded(GameManager game)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        return game.CurrentState == GameManager.GameState.InRun
            && (!BackendFeatureFlags.UseRemoteCheckpointLifecycleOnly || save.Copies.IsRunInDoubt)
            && RunEndMessages.IsServerThere
            && save is { CurrentGameMode: GameModeType.Normal, CurrentStage: not StageType.Tutorial }
            && save.ActiveRun.runId.Length > 0;
    }

    /// <summary>The server says that this run may not go on here.</summary>
    public bool IsOver => _told is { IsCompletedSuccessfully: true, Result: false };

    /// <summary>Waits for the answer while a cover hides the rooms.</summary>
    public IEnumerator Co_Wait()
    {
        yield return Wait.Ended(_told, _isPatient ? LongestAnswerSeconds : LongestWaitSeconds);
        while (_isPatient && _told is not { IsCompletedSuccessfully: true, Result: not null })
        {
            bool isWanted = false;
            yield return PopupCanvasManager.Instance.connection.Co_AskAgain(
                Caller,
                "checkpoint_reconnect_watchdog",
                () => isWanted = true
            );
            // If the player doesn't want that, the game begins anew, and the run stays on the floor that he has left.
            while (!isWanted)
                yield return null;
            _told = Ask();
            yield return Wait.Ended(_told, LongestAnswerSeconds);
        }
    }

    Task<bool?> Ask() => ServerRunCheck.AskFloor(_next, _game.Lifetime);
}
