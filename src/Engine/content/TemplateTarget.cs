namespace Engine;

/// <summary>
/// The field that an attribute on an object's tag fills: one that the template declares in its Takes, a field of the
/// object or of one of its components, or by a path such as "label.text" a field of something below. Component is null
/// for a field of the object itself.
/// </summary>
sealed record TemplateTarget(TemplateObject Object, TemplateComponent? Component, ContentField Field)
{
    public static TemplateTarget? Find(ContentFile file, TemplateObject at, string path, out string problem) =>
        at.Takes.TryGetValue(path, out string? inner)
            ? Follow(file, at, inner, out problem)
            : Follow(file, at, path, out problem);

    static TemplateTarget? Follow(ContentFile file, TemplateObject at, string path, out string problem)
    {
        problem = "";
        if (path.Split('.', 2) is [var part, var rest])
            return FollowInto(file, at, part, rest, out problem);
        return file.Shape(typeof(TemplateObject)).Find(path) is { } own
            ? new(at, null, own)
            : FindIn(at.Components, file, at, path, out problem);
    }

    /// <summary>The path leads on from a child or a component of that name, of which there must be one.</summary>
    static TemplateTarget? FollowInto(ContentFile file, TemplateObject at, string part, string rest, out string problem)
    {
        List<TemplateObject> children = at.Children.FindAll(child => child.name == part);
        List<TemplateComponent> components = at.Components.FindAll(component =>
            component.Sample.GetType().Name == part
        );
        int count = children.Count + components.Count;
        if (count != 1)
        {
            problem = count == 0 ? $"has no part \"{part}\"" : $"has several parts \"{part}\"";
            return null;
        }
        return children is [var child]
            ? Find(file, child, rest, out problem)
            : FindIn(components, file, at, rest, out problem);
    }

    /// <summary>The field must be that of a single one among these components.</summary>
    static TemplateTarget? FindIn(
        List<TemplateComponent> components,
        ContentFile file,
        TemplateObject at,
        string field,
        out string problem
    )
    {
        problem = "";
        List<TemplateComponent> having = components.FindAll(component =>
            file.Shape(component.Sample.GetType()).Find(field) is not null
        );
        if (having is [var one])
            return new(at, one, file.Shape(one.Sample.GetType()).Find(field)!); // All in `having` have this field.
        if (having.Count > 0)
            problem =
                $"has several fields \"{field}\": write "
                + $"{string.Join(" or ", having.Select(component => $"{component.Sample.GetType().Name}.{field}"))}";
        else if (Below(file, at, field) is { } below)
            problem = $"has no field \"{field}\": write {below}, or in its file <Takes {field}=\"{below}\"/>";
        else
            problem = $"has no field \"{field}\"; it has {string.Join(", ", Known(file, at))}";
        return null;
    }

    /// <summary>The path to the nearest part with such a field, which is probably meant.</summary>
    static string? Below(ContentFile file, TemplateObject at, string field)
    {
        foreach (TemplateObject part in at.Nearest())
            if (
                part != at
                && part.Components.Exists(component => file.Shape(component.Sample.GetType()).Find(field) is not null)
            )
            {
                string path = field;
                // The part stands below `at`, so each object up to there has a parent.
                for (TemplateObject up = part; up != at; up = up.Parent!)
                    path = $"{up.name}.{path}";
                return path;
            }
        return null;
    }

    static IEnumerable<string> Known(ContentFile file, TemplateObject at) =>
        at
            .Takes.Keys.Concat(
                file.Shape(typeof(TemplateObject))
                    .Fields.Concat(at.Components.SelectMany(part => file.Shape(part.Sample.GetType()).Fields))
                    .Select(field => field.Name)
            )
            .Distinct();
}
