using System.Collections;
using Engine;

/// <summary>Changes the scene behind a cover. A scene can be loaded in advance, so that it is there at once.</summary>
public sealed class SceneChange : Component
{
    SceneLoad? _prepared;

    /// <summary>The scene to which the running change leads.</summary>
    string? _next;

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    /// <param name="beforeActivate">Called under the cover, before the old scene goes.</param>
    /// <param name="keepCovered">
    /// The new scene uncovers itself when it is ready, with <see cref="TransitionCanvasManager.UncoverGameEntry"/>.
    /// </param>
    public void Begin(
        string scene,
        TransitionType type,
        float holdSeconds = 0,
        Action? beforeActivate = null,
        Action? afterActivate = null,
        bool keepCovered = false,
        float duration = -1
    )
    {
        if (_next is not null)
        {
            Log.Warning(
                $"[TransitionCanvasManager] Duplicate scene transition ignored. requested={scene} active={_next}"
            );
            return;
        }
        _next = scene;
        Covers.Activate();
        Run(Co_Change());

        IEnumerator Co_Change()
        {
            SceneLoad? load;
            // However long the disk takes.
            CoverHold hold = Covers.Hold("scene_transition");
            try
            {
                yield return Covers.Co_BeCovered(type, scene, duration);
                if (holdSeconds > 0)
                    yield return Wait.RealSeconds(holdSeconds);
                TransitionCanvasManager.CallBack(beforeActivate);
                load = TakePrepared(scene) ?? Load(scene);
                while (load is { HasEnded: false })
                {
                    if (load.IsReady)
                        load.IsHeld = false;
                    yield return null;
                }
            }
            finally
            {
                _next = null;
                hold.Dispose();
            }
            if (load is null or { IsCancelled: true })
            {
                Log.Error($"[TransitionCanvasManager] Scene load operation could not start. scene={scene}");
                ConnectionNotices.RestartToTitle("scene_load_operation_null");
                yield break;
            }
            TransitionCanvasManager.CallBack(afterActivate);
            if (!keepCovered)
                yield return Covers.Co_BeUncovered(type);
        }
    }

    /// <summary>Loads a scene while another one is played. It waits for <see cref="Begin"/>.</summary>
    public void Prepare(string scene)
    {
        bool isUnderWay = _prepared is { IsCancelled: false } known && known.Name == scene;
        if (isUnderWay || string.IsNullOrWhiteSpace(scene))
            return;
        // Nobody would ever show the older one, and it would stay in memory.
        _prepared?.Cancel();
        _prepared = Load(scene);
    }

    /// <summary>
    /// The scene that was loaded in advance, if it is the wanted one. Another one is cancelled, or it would begin
    /// later.
    /// </summary>
    SceneLoad? TakePrepared(string scene)
    {
        SceneLoad? prepared = _prepared;
        _prepared = null;
        if (prepared is { IsCancelled: false } && prepared.Name == scene)
            return prepared;
        prepared?.Cancel();
        return null;
    }

    SceneLoad? Load(string scene) => Game.Scenes.Has(scene) ? Game.Scenes.Load(scene, hold: true) : null;
}
