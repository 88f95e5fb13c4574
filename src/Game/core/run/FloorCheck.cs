using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Asks the server, while the hero leaves his floor, whether the run still goes on there. Only a run that has ended
/// elsewhere stops him: a dead line doesn't.
/// </summary>
sealed class FloorCheck
{
    const float LongestWaitSeconds = 1,
        LongestAnswerSeconds = 20;
    const string Caller = "GameManager.Checkpoint";

    readonly GameManager _game;
    readonly int _next;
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
            && RunReports.IsServerThere
            && save is { CurrentGameMode: GameModeType.Normal, CurrentStage: not StageType.Tutorial }
            && save.ActiveRun.runId.Length > 0;
    }

    /// <summary>The server says that this run may not go on here.</summary>
    public bool IsOver => _told is { IsCompletedSuccessfully: true, Result: false };

    /// <summary>Under the cover.</summary>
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
            // Else the game begins anew, and this floor stays as it was.
            while (!isWanted)
                yield return null;
            _told = Ask();
            yield return Wait.Ended(_told, LongestAnswerSeconds);
        }
    }

    Task<bool?> Ask() => ServerRunCheck.AskFloor(_next, _game.Lifetime);
}
