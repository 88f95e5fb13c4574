using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The public fields of a class, as files see them.</summary>
public sealed class ContentShape
{
    readonly Dictionary<string, ContentField> _byName = [];

    internal ContentShape(Type type)
    {
        Type = type;
        var fields = new List<ContentField>();
        foreach (FieldInfo info in type.GetFields(BindingFlags.Instance | BindingFlags.Public))
        {
            if (info.IsInitOnly) continue;
            var field = new ContentField(info, fields.Count, info.IsDefined(typeof(RequiredMemberAttribute)));
            fields.Add(field);
            _byName[info.Name] = field;
        }
        Fields = fields;
    }

    public Type Type { get; }
    public IReadOnlyList<ContentField> Fields { get; }

    public ContentField? Find(string name) => _byName.GetValueOrDefault(name);
}

public sealed record ContentField(FieldInfo Info, int Place, bool IsRequired)
{
    public string Name => Info.Name;
    public Type Type => Info.FieldType;
}
