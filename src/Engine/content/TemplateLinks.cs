namespace Engine;

/// <summary>
/// Leads the fields of a finished template to its parts, and finds out which required ones are missing.
/// </summary>
/// <param name="added">The components that this file itself adds, with their tags.</param>
sealed class TemplateLinks(
    ContentFile file,
    TemplateObject root,
    Dictionary<TemplateComponent, ContentNode> added,
    List<WrittenField> written
)
{
    // What lies below each object, nearest first. Kept, since each field looks through it, and the template stays as it
    // is meanwhile.
    readonly Dictionary<TemplateObject, List<TemplateObject>> _nearest = [];

    public void Link()
    {
        foreach (WrittenField one in written)
            if (one.PartName is { } name)
                LinkNamed(one.Component, one.Field, name);
        foreach (TemplateObject at in root.Nearest())
        foreach (TemplateComponent component in at.Components)
        foreach (ContentField field in file.Shape(component.Sample.GetType()).Fields)
            LinkUnwritten(component, field);
    }

    /// <summary>A field that no file sets gets the part of its own name. Required ones must find one.</summary>
    void LinkUnwritten(TemplateComponent component, ContentField field)
    {
        Type? part = TemplateFormat.PartType(field.Type, out bool several);
        bool canStayEmpty = part is null && !field.IsRequired;
        if (canStayEmpty || component.Values.ContainsKey(field.Info) || IsWritten(component, field))
            return;
        if (part is not null && FindOwn(component.Object, field.Name, part, several) is { } found)
            component.Set(field.Info, found);
        // Components of inner templates were checked in their own files.
        else if (field.IsRequired && added.TryGetValue(component, out ContentNode? tag))
            file.Mistake(
                tag,
                part is null
                    ? $"{component.Sample.GetType().Name} needs {field.Name} ({file.Describe(field.Type)})"
                    : $"{component.Sample.GetType().Name} needs a part \"{field.Name}\" with {part.Name} below "
                        + $"it, or {field.Name}=\"name of another\""
            );
    }

    bool IsWritten(TemplateComponent component, ContentField field)
    {
        foreach (WrittenField one in written)
            if (one.Component == component && one.Field == field)
                return true;
        return false;
    }

    /// <summary>`closeButton="Btn(X)"`: below the object first, then anywhere in the template.</summary>
    void LinkNamed(TemplateComponent component, ContentField field, ContentNode node)
    {
        Type type = TemplateFormat.PartType(field.Type, out bool several)!; // Only fields of parts come here.
        if (node.Kind != ContentKind.Attribute)
        {
            file.Mistake(node, $"{field.Name}: expected the name of a part, found {node}");
            return;
        }
        var parts = new List<object>();
        foreach (
            string name in several
                ? node.Text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
                : [node.Text]
        )
            if ((Find(component.Object, name, type) ?? Find(root, name, type)) is { } found)
                parts.Add(found);
            else
                file.Mistake(node, $"{field.Name}: there is no part \"{name}\" with {type.Name}");
        if (several)
            component.Set(field.Info, parts.ToArray());
        else if (parts.Count > 0)
            component.Set(field.Info, parts[0]);
    }

    /// <summary>Several parts are the children of the one with the field's name.</summary>
    object? FindOwn(TemplateObject at, string name, Type type, bool several)
    {
        if (!several)
            return Find(at, name, type, alsoSelf: false);
        if (Find(at, name, typeof(SceneObject), alsoSelf: false) is not TemplateObject around)
            return null;
        object[] parts = [.. around.Children.Select(child => PartOf(child, type)).OfType<object>()];
        return parts.Length > 0 ? parts : null;
    }

    object? Find(TemplateObject from, string path, Type type, bool alsoSelf = true)
    {
        if (!_nearest.TryGetValue(from, out List<TemplateObject>? nearest))
            _nearest[from] = nearest = from.Nearest();
        foreach (TemplateObject at in nearest)
            if ((alsoSelf || at != from) && IsAt(at, path) && PartOf(at, type) is { } found)
                return found;
        return null;
    }

    static object? PartOf(TemplateObject at, Type type) => type == typeof(SceneObject) ? at : at.Get(type);

    /// <summary>
    /// By name, or by the end of its path such as "Body/Hand (L)". Fields begin with a small letter, objects often
    /// don't.
    /// </summary>
    static bool IsAt(TemplateObject at, string path)
    {
        if (path.Equals(at.name, StringComparison.OrdinalIgnoreCase))
            return true;
        return at.Parent is { } parent
            && path.Length > at.name.Length + 1
            && path.EndsWith("/" + at.name, StringComparison.OrdinalIgnoreCase)
            && IsAt(parent, path[..^(at.name.Length + 1)]);
    }
}
