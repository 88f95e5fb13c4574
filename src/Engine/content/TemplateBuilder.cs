namespace Engine;

/// <summary>
/// Builds the templates of all files that were read together. One that is used inside another is built first.
/// </summary>
sealed class TemplateBuilder(IReadOnlyList<ContentFile> files)
{
    readonly Dictionary<Template, ContentFile> _waiting = files.ToDictionary(TemplateOf);
    readonly Dictionary<Template, TemplateObject> _built = [];
    readonly Dictionary<Template, HashSet<Template>> _holders = [];

    // Under way now: one that is needed again before it is ready stands inside itself.
    readonly HashSet<Template> _begun = [];

    /// <summary>Returns for each template the ones that hold a copy of it.</summary>
    public IReadOnlyDictionary<Template, HashSet<Template>> BuildAll()
    {
        foreach (ContentFile file in files)
            Build(TemplateOf(file));
        return _holders;
    }

    // The format has given each file its template before anything is built.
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

    /// <summary>
    /// Builds the templates inside it one by one, so that a game that needs another one meanwhile doesn't wait for
    /// long.
    /// </summary>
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
    /// A copy for the file that names the template by this tag. Null when the template has mistakes of its own, or
    /// would stand inside itself.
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
