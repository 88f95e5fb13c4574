/// <summary>
/// A template can hold a record of its own: the tag "entry" in one of its components. The record gets the template's
/// name, and can be found before the template is filled.
/// </summary>
public sealed partial class ContentFile
{
    ContentNode? _entry;

    internal void AddEntry(Type type, IContentFormat format)
    {
        if (Root is not { } root || FindEntry(root) is not var (holder, written))
            return;
        _entry = written;
        // Fields that stand on the component around the entry count for the record too, and a field for a template gets
        // this template.
        var whole = new ContentNode(ContentKind.Tag, written.Line, written.Name);
        whole.Parts.AddRange(written.Parts);
        foreach (ContentField field in Shape(type).Fields)
        {
            if (written.Part(field.Name) is not null)
                continue;
            if (holder.Part(field.Name) is { } said)
                whole.Parts.Add(said);
            else if (field.Type == format.Type)
                whole.Parts.Add(new(ContentKind.Attribute, written.Line, field.Name, Name));
        }
        AddRecord(type, Name, whole);
    }

    static (ContentNode Holder, ContentNode Entry)? FindEntry(ContentNode at)
    {
        if (at.Part("entry") is { Kind: ContentKind.Tag } entry)
            return (at, entry);
        foreach (ContentNode part in at.Parts)
            if (FindEntry(part) is { } found)
                return found;
        return null;
    }
}
