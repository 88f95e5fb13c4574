using System.Collections.Concurrent;
using System.Numerics;

namespace Engine;

/// <summary>
/// A tree of objects that is never active. Everything in the game is made by copying one; references inside it lead
/// into the copy. It belongs to no game, so several games can share it.
/// </summary>
public sealed class Template
{
    TemplateObject? _root;
    TemplatePlan? _plan;

    // Volatile, since another thread may be building: once this is null, the finished root must be seen too.
    volatile TemplateBuilder? _builder;
    ConcurrentDictionary<Picture, Template>? _dressed;

    internal Template(string name) => Name = name;

    public string Name { get; }

    /// <summary>Builds the template when it is first used; null once it is built.</summary>
    internal TemplateBuilder? Builder
    {
        get => _builder;
        set => _builder = value;
    }

    internal TemplateObject? Root
    {
        get
        {
            if (_root is null)
                Builder?.BuildNow(this);
            return _root;
        }
        set
        {
            // In this order, or the plan that another thread makes of the new one could be lost.
            (_plan, _root) = (null, value);
            if (_dressed is null)
                return;
            foreach ((Picture picture, Template template) in _dressed)
                template.Root = Dressed(picture);
        }
    }

    TemplateObject Built => Root ?? throw new InvalidOperationException($"The template {Name} has mistakes.");

    /// <summary>Builds the template ahead of its first use. Any thread may call this.</summary>
    public void Prepare() => Builder?.Prepare(this);

    /// <summary>
    /// A sample of a part, on the outermost object or below it, to read what the file says. It must not be changed.
    /// </summary>
    public T? Get<T>()
        where T : class
    {
        foreach (TemplateObject at in Built.Nearest())
            if (at.Get(typeof(T))?.Sample is T found)
                return found;
        return null;
    }

    /// <inheritdoc cref="SceneObject.Need"/>
    public T Need<T>()
        where T : class => Get<T>() ?? throw new InvalidOperationException($"{this} has no {typeof(T).Name}.");

    /// <summary>Whether an object of that name stands somewhere below the outermost one.</summary>
    public bool Has(string name) => Built.Nearest().Exists(at => at != Built && at.name == name);

    /// <summary>
    /// This template with another picture in its first sprite. The same picture always gives the same template, so that
    /// a pool knows its own copies.
    /// </summary>
    public Template With(Picture picture) =>
        LazyInitializer
            .EnsureInitialized(ref _dressed, () => new())
            .GetOrAdd(picture, _ => new Template($"{Name} {picture}") { Root = Dressed(picture) });

    /// <summary>Below the parent, or at the top of the running game's tree. Its hooks run inside this call.</summary>
    public SceneObject Copy(SceneObject? parent = null, Vector2? localPosition = null)
    {
        SceneObject copy = Make().Object;
        if (localPosition is { } place)
            copy.LocalPosition = place;
        copy.SetParent(parent ?? Game.Current.Tree.Root);
        return copy;
    }

    /// <summary>A copy with no parent yet, so that it can be prepared before it becomes active.</summary>
    public TemplateCopy Make() => (_plan ?? MakePlan()).Make();

    /// <summary>False for copies from before the file was changed.</summary>
    internal bool IsNewest(TemplateCopy copy) => copy.Plan == _plan;

    public override string ToString() => Name;

    /// <summary>
    /// Several games may make their first copies at the same time. If each made a plan of its own, the copies of all
    /// but one would seem outdated, and their pools would throw them away.
    /// </summary>
    TemplatePlan MakePlan()
    {
        var made = new TemplatePlan(Built);
        return Interlocked.CompareExchange(ref _plan, made, null) ?? made;
    }

    TemplateObject Dressed(Picture picture)
    {
        TemplateObject root = Built.Clone();
        root.Nearest()
            .Select(at => at.Get(typeof(Sprite)))
            .FirstOrDefault(sprite => sprite is not null)
            ?.Set(typeof(Sprite).GetField(nameof(Sprite.picture))!, picture); // Named in the same line.
        return root;
    }
}
