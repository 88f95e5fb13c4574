using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Base of the managers: one of each in a running game, found from anywhere. Nothing makes one on demand. Whoever can
/// do without one asks for <see cref="InstanceOrNone"/>.
/// </summary>
public abstract class Singleton<T> : Component
    where T : Singleton<T>
{
    /// <summary>
    /// Keeps the topmost object above it alive when another scene loads. It creates nothing, whatever its name says.
    /// </summary>
    public bool autoCreateIfMissing = true;

    /// <summary>
    /// None while the game quits, also for managers that are still there. Otherwise a missing one is a mistake, and
    /// logged.
    /// </summary>
    public static T? Instance
    {
        get
        {
            if (Game.Running is not { Application.IsQuitting: false } game)
                return null;
            T? known = Game.Find<T>();
            if (known is { IsAlive: true })
                return known;
            // One that never woke up says nothing when it goes.
            if (known is not null)
                ResetStatic();
            if (Game.Find<Searched>() is not null)
                return null;
            game.Add(new Searched());
            if (game.Scenes.Find<T>(alsoInactive: true) is not { } found)
            {
                if (Game.Find<ManagerList>() is not null)
                    Log.Error($"[managers] There is no {typeof(T).Name}. Is it in managers.xml, or in this scene?");
                return null;
            }
            game.Add(found);
            return found;
        }
    }

    /// <summary>Never searches, and still answers while the game quits.</summary>
    public static bool HasInstance => TryGetInstance(out _);

    /// <summary>As <see cref="HasInstance"/>.</summary>
    public static bool TryGetInstance([NotNullWhen(true)] out T? inst) =>
        (inst = Game.Find<T>() is { IsAlive: true } known ? known : null) is not null;

    /// <summary>For what not every scene has, such as a canvas or a camera.</summary>
    public static T? InstanceOrNone => TryGetInstance(out T? there) ? there : null;

    public static void ResetStatic()
    {
        if (Game.Find<T>() is { } known)
            Game.Current.Remove(known);
        if (Game.Find<Searched>() is { } searched)
            Game.Current.Remove(searched);
    }

    /// <summary>
    /// Whoever overrides it calls it first, and stops when <see cref="Component.IsAlive"/> is false: another one was
    /// there before.
    /// </summary>
    protected override void Created()
    {
        if (TryGetInstance(out T? first) && first != this)
        {
            Object.Destroy();
            return;
        }
        Game.Add((T)this);
        Game.Add(new Searched());
        Game.Scenes.Left += SceneLeft;
        if (!autoCreateIfMissing)
            return;
        SceneObject top = Object;
        while (top.Parent is { Parent: not null } above)
            top = above;
        top.StaysOnLoad = true;
    }

    /// <summary>Whoever overrides it calls it last.</summary>
    protected override void Destroyed()
    {
        Game.Scenes.Left -= SceneLeft;
        if (Game.Find<T>() != this)
            return;
        Game.Remove((T)this);
        if (!Game.Application.IsQuitting && Game.Find<Searched>() is { } searched)
            Game.Remove(searched);
    }

    /// <summary>For those that live on: what they remember of the scene that went they drop here.</summary>
    protected virtual void SceneLeft() { }

    /// <summary>
    /// There as soon as the scenes were searched for a T. A failed search is not repeated in every step.
    /// </summary>
    sealed class Searched;
}
