namespace Engine;

/// <summary>
/// One thing in the tree: a place, children and components. Parts and places stand in files of their own.
/// </summary>
public sealed partial class SceneObject : ILiving
{
    readonly List<SceneObject> _children = [];
    readonly List<Component> _components = [];
    bool _isOn = true,
        _isEnding;
    bool? _usesRealTime;

    /// <summary>Without a parent it lies at the top of the running game's tree.</summary>
    public SceneObject(string name, SceneObject? parent = null)
        : this(Game.Current, name) => SetParent(parent ?? Game.Tree.Root);

    SceneObject(Game game, string name) => (Game, Name) = (game, name);

    public Game Game { get; }
    public string Name { get; set; }
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => _children;
    public IReadOnlyList<Component> Components => _components;

    /// <summary>
    /// The children, for code that walks through them in each picture: calls through the interface cost more than the
    /// work.
    /// </summary>
    internal List<SceneObject> ChildList => _children;

    public bool IsAlive { get; private set; } = true;
    public int Life { get; private set; }

    /// <summary>Active itself and below active parents only.</summary>
    public bool IsActive { get; private set; }

    /// <summary>Survives the load of another scene.</summary>
    public bool StaysOnLoad { get; set; }

    /// <summary>The object's own switch. Hooks run inside the call that changes it.</summary>
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value || !IsAlive)
                return;
            _isOn = value;
            Refresh();
        }
    }

    /// <summary>Among its siblings; later ones are drawn in front.</summary>
    public int Place
    {
        get => Parent?._children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is not { } parent)
                return;
            parent._children.Remove(this);
            parent._children.Insert(Math.Clamp(value, 0, parent._children.Count), this);
            Game.Drawing.CountAgain();
        }
    }

    /// <summary>
    /// Screens move in real time, the world in game time. Children follow their parents unless told otherwise.
    /// </summary>
    public bool UsesRealTime
    {
        get => _usesRealTime ?? Parent?.UsesRealTime ?? false;
        set => _usesRealTime = value;
    }

    /// <summary>How many seconds this step lasts for the object, in real or in game time.</summary>
    public float Delta => UsesRealTime ? Clock.StepSeconds : Game.Clock.Delta;

    /// <summary>
    /// A routine on the object or below it is still waiting or cleaning up, so the pool can't hand the object out again
    /// yet.
    /// </summary>
    public bool HasRoutines
    {
        get
        {
            foreach (Component component in _components)
                if (component.HasRoutines)
                    return true;
            foreach (SceneObject child in _children)
                if (child.HasRoutines)
                    return true;
            return false;
        }
    }

    /// <summary>A tree that is never active: what templates are made of.</summary>
    public static SceneObject Detached(string name) => new(Game.Current, name);

    /// <param name="place">Among its siblings; left out, the last.</param>
    public void SetParent(SceneObject parent, int? place = null)
    {
        if (!IsAlive)
            throw new InvalidOperationException($"{this} is destroyed and can't be moved.");
        for (SceneObject? above = parent; above is not null; above = above.Parent)
            if (above == this)
                throw new InvalidOperationException($"{this} can't lie below itself.");
        Parent?._children.Remove(this);
        Parent = parent;
        parent._children.Insert(Math.Min(place ?? int.MaxValue, parent._children.Count), this);
        Game.Drawing.CountAgain();
        Refresh();
    }

    /// <summary>Whether this is the other object, or lies somewhere below it.</summary>
    public bool IsIn(SceneObject? other)
    {
        for (SceneObject? at = this; at is not null && other is not null; at = at.Parent)
            if (at == other)
                return true;
        return false;
    }

    /// <summary>
    /// Whether this object comes before the other one in the tree, where parents come before their children.
    /// </summary>
    public bool IsBefore(SceneObject other)
    {
        if (IsIn(other))
            return false;
        if (other.IsIn(this))
            return true;
        // Up from both, to the two siblings below the nearest object that both lie in.
        SceneObject mine = this,
            its = other;
        while (mine.Parent is { } above && !other.IsIn(above))
            mine = above;
        while (its.Parent is { } above && above != mine.Parent)
            its = above;
        return mine.Place < its.Place;
    }

    public void Destroy()
    {
        // Two that destroy each other in their hooks would otherwise never come to an end.
        if (_isEnding)
            return;
        _isEnding = true;
        if (IsActive)
            Game.Tree.Deactivate(this);
        EndTree();
        Parent?._children.Remove(this);
        Parent = null;
    }

    /// <summary>References to the life so far read as missing from now on.</summary>
    public void BeginNextLife()
    {
        Life++;
        foreach (Component component in _components)
            component.BeginLife();
        foreach (SceneObject child in _children)
            child.BeginNextLife();
    }

    public override string ToString() => Parent is { Parent: not null } ? $"{Parent}/{Name}" : Name;

    internal static SceneObject MakeRoot(Game game) => new(game, "") { IsActive = true };

    internal void UseRealTimeUnlessTold() => _usesRealTime ??= true;

    internal void SetActiveFlag(bool active) => IsActive = active;

    void Refresh()
    {
        bool active = _isOn && Parent is { IsActive: true };
        if (active == IsActive)
            return;
        if (active)
            Game.Tree.Activate(this);
        else
            Game.Tree.Deactivate(this);
    }

    void EndTree()
    {
        _isEnding = true;
        for (int i = _children.Count - 1; i >= 0; i--)
            // The end of one child may have destroyed others.
            if (i < _children.Count)
                _children[i].EndTree();
        for (int i = 0; i < _components.Count; i++)
            _components[i].MakeDestroyed();
        IsAlive = false;
        Life++;
    }
}
