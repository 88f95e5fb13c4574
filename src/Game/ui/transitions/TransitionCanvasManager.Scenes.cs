using System.Collections;
using Engine;

/// <summary>Changes the scene behind a cover. A scene can be loaded in advance, so that it is there at once.</summary>
public partial class TransitionCanvasManager
{
    SceneLoad? _preloadedSceneOp;

    /// <summary>The scene to which the running change leads.</summary>
    string? _nextScene;

    /// <param name="beforeActivate">Called under the cover, before the old scene goes.</param>
    /// <param name="keepCovered">
    /// The new scene uncovers itself when it is ready, with <see cref="UncoverGameEntry"/>.
    /// </param>
    public void TransitionToScene(
        TransitionType type,
        string sceneName,
        float holdSeconds = 0,
        bool flip = false,
        Action? beforeActivate = null,
        Action? afterActivate = null,
        bool keepCovered = false,
        float duration = -1
    )
    {
        if (_nextScene is not null)
        {
            Log.Warning(
                $"[TransitionCanvasManager] Duplicate scene transition ignored. requested={sceneName} "
                    + $"active={_nextScene}"
            );
            return;
        }
        Activate();
        _nextScene = sceneName;
        Run(Co_TransitionToSceneTyped());

        IEnumerator Co_TransitionToSceneTyped()
        {
            SceneLoad? load;
            try
            {
                yield return Co_BeCovered(type, sceneName, duration);
                if (holdSeconds > 0)
                    yield return Wait.RealSeconds(holdSeconds);
                CallBack(beforeActivate);
                load = ConsumePreloadedSceneOpIfMatches(sceneName) ?? BeginHeldLoad(sceneName);
                while (load is { HasEnded: false })
                {
                    if (load.IsReady)
                        load.IsHeld = false;
                    yield return null;
                }
            }
            finally
            {
                _nextScene = null;
            }
            if (load is null or { IsCancelled: true })
            {
                Log.Error($"[TransitionCanvasManager] Scene load operation could not start. scene={sceneName}");
                ConnectionNotices.RestartToTitle("scene_load_operation_null");
                yield break;
            }
            RenewCover();
            CallBack(afterActivate);
            if (!keepCovered)
                Uncover(type);
        }
    }

    /// <summary>Loads a scene while another one is played. It waits for <see cref="TransitionToScene"/>.</summary>
    public void BeginScenePreload(string sceneName)
    {
        bool isUnderWay = _preloadedSceneOp is { IsCancelled: false } known && known.Name == sceneName;
        if (isUnderWay || string.IsNullOrWhiteSpace(sceneName))
            return;
        // Nobody would ever show the older one, and it would stay in memory.
        _preloadedSceneOp?.Cancel();
        _preloadedSceneOp = BeginHeldLoad(sceneName);
    }

    /// <summary>
    /// The scene that was loaded in advance, if it is the wanted one. Another one is cancelled, or it would begin
    /// later.
    /// </summary>
    SceneLoad? ConsumePreloadedSceneOpIfMatches(string sceneName)
    {
        SceneLoad? prepared = _preloadedSceneOp;
        _preloadedSceneOp = null;
        if (prepared is { IsCancelled: false } && prepared.Name == sceneName)
            return prepared;
        prepared?.Cancel();
        return null;
    }

    SceneLoad? BeginHeldLoad(string sceneName) =>
        Game.Scenes.Has(sceneName) ? Game.Scenes.Load(sceneName, hold: true) : null;
}
