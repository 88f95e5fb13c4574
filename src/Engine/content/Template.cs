using System.Numerics;

namespace Engine;

/// <summary>
/// A tree of objects that is never active. Everything in the game is made by copying one; references inside it lead into the
/// copy. It belongs to no game, so several games can share it.
/// </summary>
public sealed class Template
{
    TemplateObject? _root;
    TemplatePlan? _plan;
    volatile TemplateBuilder? _builder;

    internal Template(string name) => Name = name;

    public string Name { get; }

    internal TemplateObject? Root
    {
        get => _root;
        set => (_root, _plan) = (value, null);
    }

    TemplateObject Built
    {
        get
        {
            Prepare();
            return _root ?? throw new InvalidOperationException($"The template {Name} has mistakes.");
        }
    }

    /// <summary>Reads its file now if that has waited so far, or the first copy would take longer.</summary>
    public void Prepare()
    {
        _builder?.BuildOne(this);
        _builder = null;
    }

    /// <summary>A sample of a part, on the outermost object or below it, to read what the file says. It must not be changed.</summary>
    public T? Get<T>() where T : class
    {
        foreach (TemplateObject at in Built.Nearest())
            if (at.Get(typeof(T))?.Sample is T found) return found;
        return null;
    }

    /// <summary>Whether an object of that name stands somewhere below the outermost one.</summary>
    public bool Has(string name) => Built.Nearest().Exists(at => at != Built && at.name == name);

    /// <summary>Below the parent, or at the top of the running game's tree. Its hooks run inside this call.</summary>
    public SceneObject Copy(SceneObject? parent = null, Vector2? localPosition = null)
    {
        SceneObject copy = Make().Object;
        if (localPosition is { } place) copy.LocalPosition = place;
        copy.SetParent(parent ?? Game.Current.Tree.Root);
        return copy;
    }

    /// <summary>A copy with no parent yet, so that it can be prepared before it becomes active.</summary>
    public TemplateCopy Make() => (_plan ??= new TemplatePlan(Built)).Make();

    internal void BuildLater(TemplateBuilder builder) => _builder = builder;

    /// <summary>False for copies from before the file was changed.</summary>
    internal bool IsNewest(TemplateCopy copy) => copy.Plan == _plan;

    public override string ToString() => Name;
}
