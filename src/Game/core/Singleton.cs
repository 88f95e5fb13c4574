using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Base of the managers: one of each in a running game, found from anywhere. Nothing makes one on demand. Those of
/// `managers.xml` are there from the first scene until the game has closed, so nobody asks whether they are. Hud,
/// popups, camera and whatever else lies in a scene are missing in the title and in some rooms of the playground: who
/// may be called there asks for <see cref="InstanceOrNone"/>.
/// </summary>
public abstract class Singleton<T> : Component
    where T : Singleton<T>
{
    /// <summary>
    /// Keeps the topmost object above it alive when another scene loads. It creates nothing, whatever its name says.
    /// </summary>
    public bool autoCreateIfMissing = true;

    /// <summary>
    /// Throws when there is none. Also finds a manager that hasn't woken up yet, since others may need it before.
    /// </summary>
    public static T Instance =>
        InstanceOrNone
        ?? Game.Current.Scenes.Find<T>(alsoInactive: true)
        ?? throw new InvalidOperationException(
            $"There is no {typeof(T).Name}. Is it in managers.xml, or in this scene?"
        );

    /// <summary>Unlike <see cref="Instance"/>, doesn't look for managers that haven't woken up yet.</summary>
    public static bool HasInstance => InstanceOrNone is not null;

    /// <summary>As <see cref="HasInstance"/>.</summary>
    public static bool TryGetInstance([NotNullWhen(true)] out T? inst)
    {
        inst = InstanceOrNone;
        return inst is not null;
    }

    /// <summary>
    /// For managers that not every scene has, and for code that runs while its scene or the game ends.
    /// </summary>
    public static T? InstanceOrNone => Game.Find<T>() is { IsAlive: true } known ? known : null;

    public static void ResetStatic()
    {
        if (Game.Find<T>() is { } known)
            Game.Current.Remove(known);
    }

    /// <summary>
    /// An override calls this first, and stops when <see cref="Component.IsAlive"/> is false: another manager of the
    /// same kind was there before.
    /// </summary>
    protected override void Created()
    {
        if (HasInstance)
        {
            Object.Destroy();
            return;
        }
        Game.Add((T)this);
        Game.Scenes.Left += SceneLeft;
        if (!autoCreateIfMissing)
            return;
        SceneObject top = Object;
        while (top.Parent is { Parent: not null } above)
            top = above;
        top.StaysOnLoad = true;
    }

    /// <summary>An override calls this last.</summary>
    protected override void Destroyed()
    {
        Game.Scenes.Left -= SceneLeft;
        Game.Remove((T)this);
    }

    /// <summary>Managers that outlive their scene drop here what they remember of it.</summary>
    protected virtual void SceneLeft() { }
}
