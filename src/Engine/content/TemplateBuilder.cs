namespace Engine;

/// <summary>Builds the templates of one reading. One that stands inside another is built first.</summary>
sealed class TemplateBuilder(IReadOnlyList<ContentFile> files)
{
    readonly Dictionary<Template, ContentFile> _waiting = files.ToDictionary(TemplateOf);
    readonly Dictionary<Template, TemplateObject> _built = [];
    readonly Dictionary<Template, HashSet<Template>> _holders = [];
    readonly HashSet<Template> _begun = [];

    /// <summary>Gives back which templates hold copies of which.</summary>
    public IReadOnlyDictionary<Template, HashSet<Template>> BuildAll()
    {
        foreach (ContentFile file in files)
            Build(TemplateOf(file));
        return _holders;
    }

    // The format has begun each file with one.
    static Template TemplateOf(ContentFile file) => (Template)file.Thing!;

    public void BuildWhenNeeded()
    {
        foreach (ContentFile file in files)
            TemplateOf(file).Builder = this;
    }

    /// <summary>Several games may ask at once.</summary>
    public void BuildNow(Template template)
    {
        lock (_waiting)
            Build(template);
    }

    /// <summary>Piece by piece, so that whoever needs another one meanwhile doesn't wait for long.</summary>
    public void Prepare(Template template)
    {
        ContentFile? file;
        ContentNode? root;
        lock (_waiting)
            root = _waiting.TryGetValue(template, out file) ? file.Root : null;
        if (file is null || root is null)
            return;
        PrepareInner(file, root);
        BuildNow(template);
    }

    void PrepareInner(ContentFile file, ContentNode tag)
    {
        if (tag.Name is not ("Object" or "Box"))
        {
            // A component. What stands in it is no template, whatever its name.
            if (Find(file, tag.Name) is not { } inner || inner == file.Thing)
                return;
            Prepare(inner);
        }
        foreach (ContentNode part in tag.Parts)
            if (part.Kind == ContentKind.Tag)
                PrepareInner(file, part);
    }

    void Build(Template template)
    {
        if (!_waiting.Remove(template, out ContentFile? file) || file.Root is not { } root)
            return;
        _begun.Add(template);
        var written = new List<Written>();
        if (MakeObject(file, root, written) is { } made)
        {
            if (root.Part("name") is null)
                made.name = template.Name;
            new TemplateLinks(file, made, written).Link();
            template.Root = _built[template] = made;
            template.Builder = null;
            foreach (TemplateComponent component in made.Components)
                if (component.Sample is IChecksTemplate careful)
                    file.CheckLater(new TemplateCheck(careful, template), root);
        }
        else
            file.Mistake(root, $"expected <Object>, <Box> or another template outermost, found {root}");
        _begun.Remove(template);
    }

    /// <summary>Null when the tag is none of an object.</summary>
    TemplateObject? MakeObject(ContentFile file, ContentNode tag, List<Written> written)
    {
        TemplateObject made;
        if (tag.Name is "Object" or "Box")
        {
            made = new TemplateObject();
            if (tag.Name == "Box")
                AddComponent(file, made, typeof(Box), tag, written);
        }
        else
        {
            if (Find(file, tag.Name) is not { } other)
                return null;
            if (file.FindClass(tag.Name, typeof(Component), out _) is not null)
            {
                // In its own file it is the class: a template can't stand inside itself.
                if (other != file.Thing)
                    file.Mistake(
                        tag,
                        $"<{tag.Name}> is both a class and a template; write <{other}> for the template, or give "
                            + $"one of them another name"
                    );
                return null;
            }
            if (_begun.Contains(other))
            {
                file.Mistake(tag, $"<{tag.Name}> stands inside itself");
                return new TemplateObject();
            }
            Build(other);
            if (!_holders.TryGetValue(other, out HashSet<Template>? holders))
                _holders[other] = holders = [];
            holders.Add(TemplateOf(file));
            // Where its file has no template in it, what is set on it can't be judged.
            if (!_built.TryGetValue(other, out TemplateObject? original))
                return new TemplateObject();
            made = original.Clone();
        }
        foreach (ContentNode part in tag.Parts)
            if (part.Kind == ContentKind.Attribute)
                Fill(file, made, part, $"<{tag.Name}>", written);
            else if (part.Name != "Takes")
                AddInner(file, made, part, written);
        foreach (ContentNode part in tag.Parts)
            if (part.Name == "Takes")
                Declare(file, made, part);
        return made;
    }

    void AddInner(ContentFile file, TemplateObject around, ContentNode tag, List<Written> written)
    {
        if (MakeObject(file, tag, written) is { } child)
        {
            if (child.name == "")
                child.name = tag.Name;
            around.Add(child);
        }
        else if (file.FindClass(tag.Name, typeof(Component), out string problem) is { } type)
        {
            TemplateComponent? component = AddComponent(file, around, type, tag, written);
            if (component is null)
                return;
            ContentShape shape = file.Shape(type);
            foreach (ContentNode part in tag.Parts)
                if (part is { Name: "isOn", Kind: ContentKind.Attribute } && shape.Find("isOn") is null)
                    component.IsOn = file.Value(part, typeof(bool)) is not false;
                else if (shape.Find(part.Name) is { } field)
                    Set(file, component, field, part, written);
                else
                    file.Mistake(part, ContentFile.Unknown(part.Name, shape));
        }
        else
            file.Mistake(tag, $"{problem}, and no template \"{TemplateFormat.FileName(tag.Name)}\"");
    }

    static TemplateComponent? AddComponent(
        ContentFile file,
        TemplateObject to,
        Type type,
        ContentNode tag,
        List<Written> written
    )
    {
        if (file.Make(tag, type) is not Component sample)
            return null;
        var component = new TemplateComponent(sample, to);
        to.Components.Add(component);
        written.Add(new(component, null, tag));
        file.CheckLater(sample, tag);
        return component;
    }

    static void Fill(ContentFile file, TemplateObject made, ContentNode attribute, string tag, List<Written> written)
    {
        if (TemplateTarget.Find(file, made, attribute.Name, out string problem) is not { } target)
            file.Mistake(attribute, $"{tag} {problem}");
        else if (target.Component is { } component)
            Set(file, component, target.Field, attribute, written);
        else if (file.Value(attribute, target.Field.Type) is { } value)
            target.Field.Info.SetValue(target.Object, value);
    }

    /// <summary>
    /// &lt;Takes text="label.text"/&gt;: whoever uses this template may write text="..." and fills the text of its
    /// label.
    /// </summary>
    static void Declare(ContentFile file, TemplateObject made, ContentNode takes)
    {
        foreach (ContentNode taken in takes.Parts)
        {
            made.Take(taken.Name, taken.Text);
            if (TemplateTarget.Find(file, made, taken.Name, out string problem) is null)
                file.Mistake(taken, $"{taken.Name}: this template {problem}");
        }
    }

    static void Set(
        ContentFile file,
        TemplateComponent component,
        ContentField field,
        ContentNode node,
        List<Written> written
    )
    {
        // Parts are looked for once the whole template stands.
        if (TemplateFormat.PartType(field.Type, out _) is not null)
            written.Add(new(component, field, node));
        else if (file.Value(node, field.Type) is { } value)
            component.Set(field.Info, value);
        else
            written.Add(new(component, field, null));
    }

    static Template? Find(ContentFile file, string tag) =>
        (file.Find(typeof(Template), TemplateFormat.FileName(tag)) ?? file.Find(typeof(Template), tag)) as Template;
}

/// <summary>
/// A component that this file adds, or a field of it that names a part. No node: the value is wrong, and told so.
/// </summary>
sealed record Written(TemplateComponent Component, ContentField? Field, ContentNode? Node);
