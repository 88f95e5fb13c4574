using Engine;

/// <summary>
/// Base of the managers: one of each in a running game, found from anywhere. Nothing makes one on demand, so every caller must
/// expect that there is none.
/// </summary>
public abstract class Singleton<T> : Component where T : Singleton<T>
{
    /// <summary>Keeps the topmost object above it alive when another scene loads. It creates nothing, whatever its name says.</summary>
    public bool autoCreateIfMissing = true;

    /// <summary>None while the game quits, also for managers that are still there.</summary>
    public static T? Instance
    {
        get
        {
            if (Game.Running is not { Application.IsQuitting: false } game) return null;
            Known known = Known.Here;
            if (known.Instance is null && !known.WasSearched)
            {
                known.WasSearched = true;
                known.Instance = game.Scenes.Find<T>(alsoInactive: true);
            }
            return known.Instance;
        }
    }

    /// <summary>Never searches, and still answers while the game quits.</summary>
    public static bool HasInstance => TryGetInstance(out _);

    /// <summary>As <see cref="HasInstance"/>.</summary>
    public static bool TryGetInstance([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? inst)
    {
        inst = Game.Running is null ? null : Known.Here.Instance;
        return inst is not null;
    }

    public static void ResetStatic()
    {
        Known.Here.Instance = null;
        Known.Here.WasSearched = false;
    }

    /// <summary>Whoever overrides it calls it first, and stops when <see cref="Component.IsAlive"/> is false: another one was there before.</summary>
    protected override void Created()
    {
        Known known = Known.Here;
        if (known.Instance is { } first && first != this)
        {
            Object.Destroy();
            return;
        }
        known.Instance = (T)this;
        known.WasSearched = true;
        if (!autoCreateIfMissing) return;
        SceneObject top = Object;
        while (top.Parent is { Parent: not null } above) top = above;
        top.StaysOnLoad = true;
    }

    /// <summary>Whoever overrides it calls it last.</summary>
    protected override void Destroyed()
    {
        Known known = Known.Here;
        if (known.Instance != this) return;
        known.Instance = null;
        if (!Game.Application.IsQuitting) known.WasSearched = false;
    }

    /// <summary>What the running game knows of its T.</summary>
    sealed class Known
    {
        public T? Instance;
        public bool WasSearched;

        public static Known Here
        {
            get
            {
                if (Game.Find<Known>() is { } known) return known;
                Game.Current.Add(known = new Known());
                return known;
            }
        }
    }
}
