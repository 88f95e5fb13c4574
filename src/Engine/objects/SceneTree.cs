/*
 * Switches whole branches of the tree on and off and runs the calls of each step. Activate and
 * Deactivate first mark the branch and copy its components into a list, and only then call them,
 * so those calls may change the tree without disturbing the walk. Register enters a component in
 * the step lists its type has a use for; Update and LateUpdate go through these lists and close
 * their gaps at the end.
 */
using System.Reflection;

namespace Engine;

/// <summary>The one tree of a game. It switches objects on and off and calls the updates of what is active.</summary>
public sealed class SceneTree
{
    readonly Game _game;
    /// <summary>
    /// Kept by concrete type, so reflection runs only for the first component of each.
    /// </summary>
    readonly Dictionary<Type, (bool Update, bool LateUpdate)> _hooks = [];
    /// <summary>
    /// A stack, because a component called from Activate may switch another branch while the first
    /// list is still in use.
    /// </summary>
    readonly Stack<List<Component>> _spare = new();
    readonly StepList _updates = new(isLate: false),
        _lateUpdates = new(isLate: true);

    internal SceneTree(Game game) => (_game, Root) = (game, SceneObject.MakeRoot(game));

    public SceneObject Root { get; }

    internal void Activate(SceneObject top)
    {
        List<Component> parts = Collect(top, active: true);
        // Checked part by part, since creating one may destroy or switch off a later one.
        foreach (Component part in parts)
            if (part is { IsAlive: true, Object.IsActive: true })
                part.MakeCreated();
        foreach (Component part in parts)
            part.MakeEnabled();
        GiveBack(parts);
    }

    internal void Deactivate(SceneObject top)
    {
        List<Component> parts = Collect(top, active: false);
        foreach (Component part in parts)
            part.MakeDisabled();
        GiveBack(parts);
    }

    internal void Register(Component part)
    {
        // Overriding Started alone also counts as Update, because Update is what starts a part.
        if (!_hooks.TryGetValue(part.GetType(), out (bool Update, bool LateUpdate) hooks))
            _hooks[part.GetType()] = hooks = (
                Overrides(part, "Update") || Overrides(part, "Started"),
                Overrides(part, "LateUpdate")
            );
        if (hooks.Update)
            _updates.Add(part);
        if (hooks.LateUpdate)
            _lateUpdates.Add(part);
    }

    internal void Unregister(Component part)
    {
        _updates.Remove(part);
        _lateUpdates.Remove(part);
    }

    internal void Update()
    {
        long step = _game.Clock.Step;
        // A part enabled in step 7 fails 7 < 7 and is first reached in step 8. All waiting parts
        // are started before any is updated.
        for (int i = 0, count = _updates.Count; i < count; i++)
            if (_updates[i] is { HasStarted: false } part && part.EnabledInStep < step)
                part.MakeStarted();
        for (int i = 0, count = _updates.Count; i < count; i++)
            if (_updates[i] is { HasStarted: true } part && part.EnabledInStep < step)
                part.MakeUpdate();
        // Closing gaps moves places, so it must wait until no loop is indexing the list.
        _updates.CloseGaps();
    }

    internal void LateUpdate()
    {
        long step = _game.Clock.Step;
        for (int i = 0, count = _lateUpdates.Count; i < count; i++)
            if (_lateUpdates[i] is { } part && part.EnabledInStep < step)
                part.MakeLateUpdate();
        _lateUpdates.CloseGaps();
    }

    internal void Destroy()
    {
        // Ends only because destroying a child takes it out of Children.
        while (Root.Children.Count > 0)
            Root.Children[^1].Destroy();
    }

    // Component has them all, so each is found.
    static bool Overrides(Component part, string hook) =>
        part.GetType().GetMethod(hook, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType
        != typeof(Component);

    /// <summary>Marks the objects whose state follows the top one and lists their components, parents first.</summary>
    List<Component> Collect(SceneObject top, bool active)
    {
        List<Component> parts = _spare.TryPop(out List<Component>? spare) ? spare : [];
        Mark(top, active, parts);
        return parts;
    }

    static void Mark(SceneObject at, bool active, List<Component> parts)
    {
        at.SetActiveFlag(active);
        // Counted loops: walking a read-only list with foreach leaves garbage at each spawn.
        for (int i = 0; i < at.Components.Count; i++)
            parts.Add(at.Components[i]);
        // A child that is switched off itself is left out with all below it.
        for (int i = 0; i < at.Children.Count; i++)
            if (at.Children[i].IsOn)
                Mark(at.Children[i], active, parts);
    }

    void GiveBack(List<Component> parts)
    {
        parts.Clear();
        _spare.Push(parts);
    }
}
