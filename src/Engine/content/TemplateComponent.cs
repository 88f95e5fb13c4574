using System.Reflection;

namespace Engine;

/// <summary>
/// One component of a template: a sample that never becomes active, and the fields that its file sets.
/// </summary>
sealed class TemplateComponent(Component sample, TemplateObject owner)
{
    public Component Sample => sample;
    public TemplateObject Object => owner;
    public bool IsOn { get; set; } = true;

    /// <summary>
    /// References into the template are kept as its own parts: a component, an object, or an array of them.
    /// </summary>
    public Dictionary<FieldInfo, object> Values { get; } = [];

    public void Set(FieldInfo field, object value)
    {
        Values[field] = value;
        // Samples can be asked for their values; objects exist only in copies.
        if (value is TemplateComponent component)
            field.SetValue(sample, component.Sample);
        else if (!IsInner(value))
            field.SetValue(sample, value);
    }

    public TemplateComponent Clone(TemplateObject to)
    {
        // Components are classes.
        var clone = new TemplateComponent((Component)Activator.CreateInstance(sample.GetType(), true)!, to)
        {
            IsOn = IsOn,
        };
        foreach ((FieldInfo field, object value) in Values)
            clone.Set(field, value);
        return clone;
    }

    /// <summary>Leads all references from the parts of the original to those of its clone.</summary>
    public void Redirect(Dictionary<object, object> twins)
    {
        foreach ((FieldInfo field, object value) in Values.ToArray())
            if (IsInner(value))
                Set(field, value is object[] parts ? Array.ConvertAll(parts, part => twins[part]) : twins[value]);
    }

    public static bool IsInner(object value) =>
        value is TemplateComponent or TemplateObject || value.GetType() == typeof(object[]);
}
