namespace Engine;

/// <summary>Makes the objects of one template out of its file.</summary>
sealed class TemplateReader(ContentFile file, TemplateBuilder builder)
{
    readonly Dictionary<TemplateComponent, ContentNode> _added = [];
    readonly List<WrittenField> _written = [];

    /// <summary>Null when the file begins with something else.</summary>
    public TemplateObject? Read(ContentNode root)
    {
        if (MakeObject(root) is not { } made)
        {
            file.Mistake(root, $"expected <Object>, <Box> or another template outermost, found {root}");
            return null;
        }
        if (root.Part("name") is null)
            made.name = TemplateBuilder.TemplateOf(file).Name;
        new TemplateLinks(file, made, _added, _written).Link();
        return made;
    }

    /// <summary>The tag GoldButton names the file gold-button.xml.</summary>
    public static Template? Find(ContentFile file, string tag) =>
        (file.Find(typeof(Template), TemplateFormat.FileName(tag)) ?? file.Find(typeof(Template), tag)) as Template;

    /// <summary>Null when the tag makes no object: it names a component, or nothing that is known.</summary>
    TemplateObject? MakeObject(ContentNode tag)
    {
        TemplateObject? made;
        if (tag.Name is "Object" or "Box")
        {
            made = new TemplateObject();
            if (tag.Name == "Box")
                AddComponent(made, typeof(Box), tag);
        }
        else
        {
            if (FindTemplate(tag) is not { } template)
                return null;
            made = builder.CopyFor(file, tag, template);
            // The inner template has mistakes of its own, so nobody can say whether the attributes here fit it.
            if (made is null)
                return new TemplateObject();
        }
        foreach (ContentNode part in tag.Parts)
            if (part.Kind == ContentKind.Attribute)
                Fill(made, part, $"<{tag.Name}>");
            else if (part.Name != "Takes")
                AddInner(made, part);
        foreach (ContentNode part in tag.Parts)
            if (part.Name == "Takes")
                Declare(made, part);
        return made;
    }

    /// <summary>Null when the tag names a component, or nothing that is known.</summary>
    Template? FindTemplate(ContentNode tag)
    {
        if (Find(file, tag.Name) is not { } template)
            return null;
        if (file.FindClass(tag.Name, typeof(Component), out _) is null)
            return template;
        // In its own file it is the class: a template can't stand inside itself.
        if (template != file.Thing)
            file.Mistake(
                tag,
                $"<{tag.Name}> is both a class and a template; write <{template}> for the template, or give one of "
                    + "them another name"
            );
        return null;
    }

    void AddInner(TemplateObject around, ContentNode tag)
    {
        if (MakeObject(tag) is { } child)
        {
            if (child.name == "")
                child.name = tag.Name;
            around.Add(child);
        }
        else if (file.FindClass(tag.Name, typeof(Component), out string problem) is { } type)
        {
            if (AddComponent(around, type, tag) is { } component)
                Fill(component, file.Shape(type), tag);
        }
        else
            file.Mistake(tag, $"{problem}, and no template \"{TemplateFormat.FileName(tag.Name)}\"");
    }

    TemplateComponent? AddComponent(TemplateObject to, Type type, ContentNode tag)
    {
        if (file.Make(tag, type) is not Component sample)
            return null;
        var component = new TemplateComponent(sample, to);
        to.Components.Add(component);
        _added.Add(component, tag);
        file.CheckLater(sample, tag);
        return component;
    }

    void Fill(TemplateComponent component, ContentShape shape, ContentNode tag)
    {
        foreach (ContentNode part in tag.Parts)
            if (part is { Name: "isOn", Kind: ContentKind.Attribute })
                component.IsOn = file.Value(part, typeof(bool)) is not false;
            else if (shape.Find(part.Name) is { } field)
                Set(component, field, part);
            else
                file.Mistake(part, ContentFile.Unknown(part.Name, shape));
    }

    void Fill(TemplateObject made, ContentNode attribute, string tag)
    {
        if (TemplateTarget.Find(file, made, attribute.Name, out string problem) is not { } target)
            file.Mistake(attribute, $"{tag} {problem}");
        else if (target.Component is { } component)
            Set(component, target.Field, attribute);
        else if (file.Value(attribute, target.Field.Type) is { } value)
            target.Field.Info.SetValue(target.Object, value);
    }

    /// <summary>
    /// &lt;Takes text="label.text"/&gt;: whoever uses this template may write text="..." and fills the text of its
    /// label.
    /// </summary>
    void Declare(TemplateObject made, ContentNode takes)
    {
        foreach (ContentNode taken in takes.Parts)
        {
            made.Take(taken.Name, taken.Text);
            if (TemplateTarget.Find(file, made, taken.Name, out string problem) is null)
                file.Mistake(taken, $"{taken.Name}: this template {problem}");
        }
    }

    void Set(TemplateComponent component, ContentField field, ContentNode node)
    {
        // Parts are looked for once the whole template stands.
        if (TemplateFormat.PartType(field.Type, out _) is not null)
            _written.Add(new(component, field, node));
        else if (file.Value(node, field.Type) is { } value)
            component.Set(field.Info, value);
        else
            _written.Add(new(component, field, PartName: null));
    }
}

/// <summary>
/// A field that the file sets, but that has no value yet: it names a part of the template, or its value was wrong. The
/// mistake has then been told already, and PartName is null.
/// </summary>
sealed record WrittenField(TemplateComponent Component, ContentField Field, ContentNode? PartName);
