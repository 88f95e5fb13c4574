using System.Collections.ObjectModel;
using System.Numerics;

namespace Engine;

/// <summary>One object of a template. Its public fields are the attributes that every object tag takes.</summary>
sealed class TemplateObject
{
    public string name = "";
    public bool isOn = true;
    public Vector2 position;
    public Vector2 scale = Vector2.One;
    public float angle;
    public bool? usesRealTime;

    Dictionary<string, string>? _takes;

    public TemplateObject? Parent { get; private set; }
    public List<TemplateObject> Children { get; } = [];
    public List<TemplateComponent> Components { get; } = [];

    /// <summary>
    /// The attributes that other files may write on a tag that names this template, and the path to the field that each
    /// one fills.
    /// </summary>
    public IReadOnlyDictionary<string, string> Takes =>
        _takes ?? (IReadOnlyDictionary<string, string>)ReadOnlyDictionary<string, string>.Empty;

    public void Take(string attribute, string path) => (_takes ??= [])[attribute] = path;

    public void Add(TemplateObject child)
    {
        child.Parent = this;
        Children.Add(child);
    }

    public TemplateComponent? Get(Type type)
    {
        // By hand: asked for hundreds of thousands of times at the start, a query would leave 25 MB behind.
        foreach (TemplateComponent component in Components)
            if (type.IsInstanceOfType(component.Sample))
                return component;
        return null;
    }

    /// <summary>This object and all below it, nearest first.</summary>
    public List<TemplateObject> Nearest()
    {
        var all = new List<TemplateObject> { this };
        for (int i = 0; i < all.Count; i++)
            all.AddRange(all[i].Children);
        return all;
    }

    /// <summary>For another template that holds this one. References inside it lead into the copy.</summary>
    public TemplateObject Clone()
    {
        var twins = new Dictionary<object, object>();
        TemplateObject clone = Clone(twins);
        foreach (object twin in twins.Values)
            if (twin is TemplateComponent component)
                component.Redirect(twins);
        return clone;
    }

    TemplateObject Clone(Dictionary<object, object> twins)
    {
        var clone = new TemplateObject
        {
            name = name,
            isOn = isOn,
            position = position,
            scale = scale,
            angle = angle,
            usesRealTime = usesRealTime,
            _takes = _takes is null ? null : new(_takes),
        };
        twins[this] = clone;
        foreach (TemplateComponent component in Components)
        {
            TemplateComponent twin = component.Clone(clone);
            twins[component] = twin;
            clone.Components.Add(twin);
        }
        foreach (TemplateObject child in Children)
            clone.Add(child.Clone(twins));
        return clone;
    }
}
