using System.Collections;
using Engine;
using OutGame.Boot;

/// <summary>
/// The hero's way from one place to the next. Whoever leads him holds it, and play waits meanwhile. He is on one way at
/// a time: a newer one takes over, and what the older one has still planned then doesn't happen any more.
/// </summary>
public sealed class Passage : IDisposable
{
    readonly GameManager _game;

    public Passage(GameManager game)
    {
        _game = game;
        game.Passage = this;
    }

    /// <summary>False once he has arrived, somebody else leads him, or his scene has gone.</summary>
    public bool IsUnderWay => _game.Passage == this;

    /// <summary>
    /// Covers the screen, builds the next place behind the cover, and lets play begin there once the screen is open.
    /// </summary>
    /// <param name="build">
    /// Ends with the hero in another room. If he is in none, also because this has thrown, he is sent home. Whoever may
    /// leave him in a room where he can't go on calls <see cref="RoomFailure.Abort"/> here, which takes over the way.
    /// </param>
    /// <param name="arrive">Called when he stands there and play goes on.</param>
    /// <param name="onMap">If given, the world map first shows the way to this stage.</param>
    /// <param name="coverSeconds">
    /// How long closing and opening take each; the usual time when it isn't positive.
    /// </param>
    /// <param name="underCover">Runs behind the cover, before anything is built.</param>
    public static void Lead(
        GameManager game,
        Action build,
        float holdSeconds,
        Action? arrive = null,
        StageType? onMap = null,
        float coverSeconds = -1,
        Func<IEnumerator>? underCover = null
    )
    {
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        covers.Activate();
        covers.Run(Co_Lead());

        IEnumerator Co_Lead()
        {
            using (var way = new Passage(game))
            {
                yield return covers.Co_Behind(Co_Build(way), coverSeconds: coverSeconds);
                // Such a notice ends this game, so nothing may begin behind it.
                while (ServerNotices.Instance.IsShown)
                    yield return null;
                if (!way.IsUnderWay)
                    yield break;
            }
            arrive?.Invoke();
        }

        IEnumerator Co_Build(Passage way)
        {
            if (way.IsUnderWay && underCover is not null)
                yield return Routine.Guarded(underCover(), static problem =>
                    Log.Error("[passage] what was waited for behind a cover failed", problem)
                );
            if (way.IsUnderWay && onMap is { } stage)
                yield return StageStart.Co_ShowOnMap(stage, null);
            if (way.IsUnderWay)
                TransitionCanvasManager.CallBack(build);
            if (way.IsUnderWay && game.CurrentRoom is not { IsAlive: true })
                game.RoomFailure.Abort(floor: 0, next: 0, failed: null, "no_room");
            if (holdSeconds > 0)
                yield return Wait.While(() => way.IsUnderWay, holdSeconds);
        }
    }

    public void Dispose()
    {
        if (IsUnderWay)
            _game.Passage = null;
    }
}
