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
    public static Template TemplateOf(ContentFile file) => (Template)file.Thing!;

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
        lock (_waiting)
            if (!_waiting.TryGetValue(template, out file) || file.Root is null)
                return;
        PrepareInner(file, file.Root);
        BuildNow(template);
    }

    void PrepareInner(ContentFile file, ContentNode tag)
    {
        if (tag.Name is not ("Object" or "Box"))
        {
            // A component. What stands in it is no template, whatever its name.
            if (TemplateReader.Find(file, tag.Name) is not { } inner || inner == file.Thing)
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
        if (new TemplateReader(file, this).Read(root) is { } made)
        {
            template.Root = _built[template] = made;
            template.Builder = null;
            foreach (TemplateComponent component in made.Components)
                if (component.Sample is IChecksTemplate careful)
                    file.CheckLater(new TemplateCheck(careful, template), root);
        }
        _begun.Remove(template);
    }

    /// <summary>
    /// For a file that names it by this tag. Null when it has mistakes of its own, or would stand inside itself.
    /// </summary>
    public TemplateObject? CopyFor(ContentFile file, ContentNode tag, Template template)
    {
        if (_begun.Contains(template))
        {
            file.Mistake(tag, $"<{tag.Name}> stands inside itself");
            return null;
        }
        Build(template);
        if (!_holders.TryGetValue(template, out HashSet<Template>? holders))
            _holders[template] = holders = [];
        holders.Add(TemplateOf(file));
        return _built.GetValueOrDefault(template)?.Clone();
    }
}
