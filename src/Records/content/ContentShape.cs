/*
 * Looks up the public instance fields of one class by reflection and keeps them twice, by place
 * and by name, so that a key in a file leads to its field without another search through the
 * class.
 */
using System.Collections.Immutable;
using System.Reflection;
using System.Runtime.CompilerServices;

/// <summary>The public fields of a class, as files see them.</summary>
public sealed class ContentShape
{
    readonly Dictionary<string, ContentField> _byName = [];

    internal ContentShape(Type type)
    {
        Type = type;
        const BindingFlags Ours = BindingFlags.Public | BindingFlags.Static;
        // The Parse with a format provider wins when a type has both; with neither this stays
        // null.
        Parse = type.GetMethod("Parse", Ours, [typeof(string), typeof(IFormatProvider)])
            ?? type.GetMethod("Parse", Ours, [typeof(string)]);
        var fields = new List<ContentField>();
        foreach (FieldInfo info in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            // The count before adding is the place, so Fields[field.Place] is the field itself.
            var field = new ContentField(info, fields.Count, info.IsDefined(typeof(RequiredMemberAttribute)));
            fields.Add(field);
            _byName[info.Name] = field;
        }
        Fields = [.. fields];
    }

    public Type Type { get; }
    public ImmutableArray<ContentField> Fields { get; }

    /// <summary>Of types that read themselves from a text, such as colours.</summary>
    internal MethodInfo? Parse { get; }

    public ContentField? Find(string name) => _byName.GetValueOrDefault(name);
}

public sealed class ContentField(FieldInfo info, int place, bool isRequired)
{
    public FieldInfo Info => info;
    public int Place => place;
    public bool IsRequired => isRequired;
    public string Name => info.Name;
    public Type Type => info.FieldType;
}
