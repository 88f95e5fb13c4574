namespace Engine;

/// <summary>
/// The one field that an attribute of an object's tag fills: what the template says it takes, or a field of the object
/// itself and of its components, or by a path what lies below ("label.text"). Without a component it is the object's
/// own.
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
        List<TemplateComponent> having;
        if (path.Split('.', 2) is [var part, var rest])
        {
            List<TemplateObject> children = at.Children.FindAll(child => child.name == part);
            having = at.Components.FindAll(component => component.Sample.GetType().Name == part);
            if (children.Count + having.Count != 1)
            {
                problem =
                    children.Count + having.Count == 0 ? $"has no part \"{part}\"" : $"has several parts \"{part}\"";
                return null;
            }
            if (children is [var child])
                return Find(file, child, rest, out problem);
            path = rest;
        }
        else if (file.Shape(typeof(TemplateObject)).Find(path) is { } own)
            return new(at, null, own);
        else
            having = at.Components;

        having = having.FindAll(component => file.Shape(component.Sample.GetType()).Find(path) is not null);
        if (having is [var one])
            return new(at, one, file.Shape(one.Sample.GetType()).Find(path)!); // All in `having` have this field.
        if (having.Count > 0)
            problem =
                $"has several fields \"{path}\": write "
                + $"{string.Join(" or ", having.Select(component => $"{component.Sample.GetType().Name}.{path}"))}";
        else if (Below(file, at, path) is { } below)
            problem = $"has no field \"{path}\": write {below}, or in its file <Takes {path}=\"{below}\"/>";
        else
            problem = $"has no field \"{path}\"; it has {string.Join(", ", Known(file, at))}";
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
