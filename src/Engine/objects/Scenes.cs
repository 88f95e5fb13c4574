namespace Engine;

/// <summary>Scenes by name. The code that puts the game together defines how each one is made.</summary>
public sealed class Scenes(Game game)
{
    readonly Dictionary<string, Func<SceneObject>> _makers = [];
    readonly List<SceneLoad> _loads = [];

    /// <summary>
    /// The old scene is gone and the next one not there yet: the moment to forget whatever belonged to it.
    /// </summary>
    public event Action? Left;

    public event Action<string>? Loaded;

    /// <summary>The scene loaded last.</summary>
    public SceneObject? Active { get; private set; }

    public string? ActiveName { get; private set; }

    /// <summary>When it came, in real time.</summary>
    public double LoadedAt { get; private set; }

    /// <summary>A scene is made switched off, so that it costs nothing before its turn.</summary>
    public void Define(string name, Func<SceneObject> make) => _makers[name] = make;

    public bool Has(string name) => _makers.ContainsKey(name);

    /// <summary>Begins in the next step. The old scene stays until the new one takes its place.</summary>
    public SceneLoad Load(string name, bool hold = false)
    {
        if (!_makers.TryGetValue(name, out Func<SceneObject>? make))
            throw new ArgumentException($"There is no scene \"{name}\".");
        var load = new SceneLoad(name, make) { IsHeld = hold };
        _loads.Add(load);
        return load;
    }

    /// <summary>A part of that type anywhere in the loaded scenes.</summary>
    public T? Find<T>(bool alsoInactive = false)
        where T : class => game.Tree.Root.GetInChildren<T>(alsoInactive);

    internal void Step()
    {
        // A scene that comes now would look for managers that no longer answer.
        if (game.Application.IsQuitting)
            return;
        for (int i = 0; i < _loads.Count; i++)
        {
            SceneLoad load = _loads[i];
            if (!load.Advance())
                continue;
            _loads.RemoveAt(i--);
            if (load.Scene is { } scene && !load.IsCancelled)
                Show(scene, load);
        }
    }

    void Show(SceneObject scene, SceneLoad load)
    {
        foreach (SceneObject root in game.Tree.Root.Children.ToArray())
            if (!root.StaysOnLoad)
                root.Destroy();
        Left.Tell("scenes", ActiveName);
        Active = scene;
        ActiveName = load.Name;
        LoadedAt = game.Clock.RealTime;
        scene.SetParent(game.Tree.Root);
        load.Finish();
        Loaded.Tell(load.Name, "scenes", load.Name);
    }
}
