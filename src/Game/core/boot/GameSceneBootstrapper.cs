using System.Collections;
using Engine;

/// <summary>Opens the game's scene: dark until the hero stands in the camp, and never on a game that is broken.</summary>
public sealed class GameSceneBootstrapper : Component
{
    public const string Scene = "1.Game";

    public TransitionType transitionType = TransitionType.Circle;
    public bool flip = true;

    /// <summary>In real time.</summary>
    public float minCoverSeconds = 0.15f;

    protected override void Started()
    {
        TransitionCanvasManager.Instance?.EnsureFadeCover();
        Run(Co_Begin());
    }

    IEnumerator Co_Begin()
    {
        if (GameManager.Instance is not { } game || TransitionCanvasManager.Instance is not { } covers) yield break;
        game.Arrival.WaitForReveal();
        if (!game.BootIfNeeded())
        {
            if (GameBoot.Failures < 2) Game.Application.Restart(Scene);
            else TellFailure(covers);
            yield break;
        }
        game.onTransition = true;
        yield return Wait.RealSeconds(minCoverSeconds);
        covers.UncoverGameEntry(transitionType, flip, () => game.onTransition = false);
        // By this movement or by another one that took its place.
        while (covers.IsCovered) yield return null;
        game.Arrival.Reveal();
    }

    /// <summary>Trying again by itself would go round for ever.</summary>
    void TellFailure(TransitionCanvasManager covers)
    {
        Texts texts = Game.Of<Texts>();
        covers.ForceClearGameEntryCover("boot_failed");
        Game.Scenes.Find<NetworkDisconnectOverlayUI>(alsoInactive: true)?.Show("boot_failed", texts.Get("boot.failed"), texts.Get("boot.again"), () => Game.Application.Restart(Scene));
    }
}
