using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>
/// Puts another save in the place of the one that is played. That happens only in the camp and behind a cover, and the
/// game begins anew with it, so that nothing of the old save can be left.
/// </summary>
sealed class CampExchange(GameCloudSaveAdapter adapter)
{
    Routine? _waiting;

    /// <summary>
    /// Whether the exchange brings a save from the server. Otherwise it only begins the game anew with the same one.
    /// </summary>
    bool _hasAnswer;

    /// <summary>
    /// Whether the cover has begun to close. From then on the exchange can't be stopped: the cover is only taken away
    /// by the game that begins anew, or by this one if the other save can't be put in place.
    /// </summary>
    bool _isCovering;

    public bool IsUnderWay => _waiting is { HasEnded: false };

    /// <summary>Whether another save is here, but can't be put in place yet.</summary>
    public bool IsKeptWaiting => IsUnderWay && !_isCovering;

    /// <summary>
    /// Whether the exchange interrupts nothing that counts. The question whether his old run goes on may be open, since
    /// the new game asks it again.
    /// </summary>
    static bool IsAtRest =>
        (IsInLessons || IsInCamp && !TutorialManager.Instance.IsRunningSequence)
        && UIManager.Instance.CurrentOpenPopup is null or ContinuePopup
        && Lull.IsPlayerFree;

    /// <summary>Whether the game has only just begun, and its cover still hides it.</summary>
    static bool IsUnseen => (IsInLessons || IsInCamp) && GameManager.Instance.Arrival.WaitsForReveal;

    /// <summary>
    /// Not while he can still spend karma, also if he has only just come back to Hazel: it would be lost, since only
    /// this device has it.
    /// </summary>
    static bool IsInCamp =>
        GameManager.Instance is { CurrentState: GameManager.GameState.Camp, ActivePlayer: not null }
        && !CampWaking.HoldsKarma;

    /// <summary>He has had his first lessons elsewhere, or no other save would come in the place of this one.</summary>
    static bool IsInLessons =>
        GameManager.Instance is { CurrentState: GameManager.GameState.Tutorial, ActivePlayer: not null };

    public void Begin(PulledSave pulled) => Begin(() => pulled.Carry(), hasAnswer: true);

    /// <summary>Begins the game anew with the same save, to which the server's answer has added something.</summary>
    public void BeginAnew() =>
        Begin(
            static () => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: true),
            hasAnswer: false
        );

    /// <summary>Gives up an exchange for an older answer, since a newer one is on its way.</summary>
    public void ForgetAnswer()
    {
        if (_hasAnswer && !_isCovering)
            _waiting!.Stop(); // Each answer has its routine.
    }

    void Begin(Action carry, bool hasAnswer)
    {
        if (_isCovering)
            return;
        _waiting?.Stop();
        _waiting = adapter.Run(Co_Exchange(carry));
        _hasAnswer = hasAnswer;
    }

    IEnumerator Co_Exchange(Action carry)
    {
        bool wasInRun = false;
        while (!IsAtRest && !IsUnseen)
        {
            wasInRun |= GameManager.Instance.CurrentState == GameManager.GameState.InRun;
            yield return null;
        }
        // The server has answered before that run, so its save lacks what the player has won there.
        if (wasInRun)
        {
            adapter.PullAgain();
            yield break;
        }
        _isCovering = true;
        // The cover of a game that has only just begun opens by itself, once that game is ready to be seen.
        if (IsUnseen)
        {
            if (TryCarry(carry))
                BeginNextGame();
            yield break;
        }
        using var way = new Passage(GameManager.Instance);
        yield return TransitionCanvasManager.Instance.Co_Behind(Co_Carry(carry), TransitionType.Circle);
    }

    IEnumerator Co_Carry(Action carry)
    {
        if (!TryCarry(carry))
            yield break;
        // Otherwise the player would wonder why the camp has changed.
        Game.Own<AccountPassage>().Message ??= Game.Of<Texts>().Get("save.followed");
        BeginNextGame();
        // Until then nobody plays on.
        yield return Wait.Until(static () => false);
    }

    /// <summary>False when the other save can't be put in place, mostly because the disk refuses it.</summary>
    bool TryCarry(Action carry)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        GameSaveData played = save.CurrentGameData;
        // Neither save holds a challenge that waits in the camp, and the next game would call it lost.
        GameSaveData? challenge = save.Continues.IsNormalWaiting ? null : save.Continues.Waiting;
        try
        {
            carry();
        }
        catch (Exception problem) when (save.CurrentGameData == played)
        {
            Log.Error("[save] another save can't be put in place, so the one from before is played on", problem);
            _isCovering = false; // A later exchange must still be possible.
            return false;
        }
        // The old camp must not be played on over the other save, since the server would take that mix. So the next
        // game begins with what is in place.
        catch (Exception problem)
        {
            Log.Error("[save] another save is in place, but something that belongs to it is missing", problem);
            save.SaveGame();
        }
        Game.Own<AccountPassage>().Challenge = challenge;
        return true;
    }

    void BeginNextGame()
    {
        SaveLoadDataManager.Instance.HoldBackForGood();
        adapter.Game.Application.Restart(GameSceneBootstrapper.Scene);
    }
}
