using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Keeps the game's scene covered until the hero stands in the camp. If the game can't begin, another try follows.
/// </summary>
public sealed class GameSceneBootstrapper : Component
{
    public const string Scene = "1.Game";
    const float LongestSyncSeconds = 4,
        LongestCoverSeconds = 20;

    public TransitionType transitionType = TransitionType.Circle;
    public bool flip = true;

    /// <summary>How long the cover stays closed at least, in real time.</summary>
    public float minCoverSeconds = 0.15f;

    bool _isOpen;

    protected override void Started()
    {
        TransitionCanvasManager.Instance.EnsureFadeCover();
        Run(Co_OpenByForce(Run(Co_Begin())));
    }

    IEnumerator Co_Begin()
    {
        GameManager game = GameManager.Instance;
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        game.Arrival.WaitForReveal();
        if (!game.BootIfNeeded())
        {
            TryAnotherGame(game, covers);
            yield break;
        }
        bool isNewcomer = game.CurrentState == GameManager.GameState.Tutorial;
        // The story that he sees first takes longer than any cover.
        _isOpen = isNewcomer;
        using (new Passage(game))
            yield return isNewcomer ? Co_TellStory(covers) : Co_ShowCamp(covers);
        _isOpen = true;
        game.Arrival.Reveal();
        if (isNewcomer)
            yield return Co_BeginLessons(covers);
    }

    IEnumerator Co_ShowCamp(TransitionCanvasManager covers)
    {
        SoundManager.Instance.SetSfxSuppressed(false);
        yield return Wait.RealSeconds(minCoverSeconds);
        // Otherwise the player would see his numbers jump right after the start.
        yield return Wait.While(
            static () =>
                UserCurrencyManager.Instance.InitialSyncTask is { IsCompleted: false }
                || EquipmentManager.Instance.InitialEquipmentSyncTask is { IsCompleted: false },
            LongestSyncSeconds
        );
        covers.UncoverGameEntry(transitionType, flip);
        while (covers.IsCovered)
            yield return null;
    }

    /// <summary>The story leaves the scene covered. The first lesson opens that cover.</summary>
    IEnumerator Co_TellStory(TransitionCanvasManager covers)
    {
        covers.TryPlayFirstRunOpening(TransitionType.Fade, flip: false);
        while (covers.IsFirstRunOpeningPlaying)
            yield return null;
        SoundManager.Instance.SetSfxSuppressed(false);
    }

    IEnumerator Co_BeginLessons(TransitionCanvasManager covers)
    {
        const float LongestWaitSeconds = 1;
        yield return Wait.While(static () => !TutorialManager.Instance.IsRunningSequence, LongestWaitSeconds);
        if (TutorialManager.Instance.IsRunningSequence)
            yield break;
        covers.IsDarkEmpty = false;
        covers.UncoverGameEntry(transitionType, flip);
    }

    /// <summary>
    /// Opens the scene after a while even if something went wrong, so that the player never stays in the dark.
    /// </summary>
    IEnumerator Co_OpenByForce(Routine begun)
    {
        yield return Wait.RealSeconds(LongestCoverSeconds);
        if (_isOpen)
            yield break;
        begun.Stop();
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        Log.Error($"[boot] the game is still covered: {covers.CoverDebugState}");
        covers.ForceClearGameEntryCover("bootstrap_reveal_watchdog");
        GameManager.Instance.Arrival.Reveal();
    }

    /// <summary>
    /// After the first failure another game begins by itself. After the next one the player is asked, or the game might
    /// try for ever.
    /// </summary>
    void TryAnotherGame(GameManager game, TransitionCanvasManager covers)
    {
        StartupRetryTelemetry.GameBootstrapWait(
            stageManagerReady: true,
            poolReady: true,
            playerReady: game.ActivePlayer is not null,
            waitMs: 0,
            timedOut: false
        );
        if (GameBoot.Failures == 1)
        {
            Game.Application.Restart(Scene);
            return;
        }
        Texts texts = Game.Of<Texts>();
        _isOpen = true;
        covers.ForceClearGameEntryCover("boot_failed");
        covers.TryShowNetworkDisconnect("boot_failed", texts.Get("boot.failed"), texts.Get("boot.again"), () =>
            Game.Application.Restart(Scene)
        );
    }
}
