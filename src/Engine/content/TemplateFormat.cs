using System.Collections;
using System.Text;

namespace Engine;

/// <summary>
/// Builds templates from XML files. A tag is a component of the object around it, or another template, or a bare Object
/// or Box.
/// </summary>
/// <param name="whenNeeded">
/// If this says true, each template is built when it is first used. Mistakes would be found only then, so the files
/// must have been checked before.
/// </param>
public sealed class TemplateFormat(Task<bool>? whenNeeded = null) : IContentFormat
{
    IReadOnlyDictionary<Template, HashSet<Template>> _holders = new Dictionary<Template, HashSet<Template>>();

    public string Ending => ".xml";
    public Type Type => typeof(Template);

    public object Begin(string name) => new Template(name);

    public void Fill(IReadOnlyList<ContentFile> files)
    {
        var builder = new TemplateBuilder(files);
        if (whenNeeded?.GetAwaiter().GetResult() == true)
            builder.BuildWhenNeeded();
        else
            _holders = builder.BuildAll();
    }

    public IReadOnlyList<object> ChangedWith(object thing)
    {
        var changed = new List<object> { thing };
        for (int i = 0; i < changed.Count; i++)
            if (_holders.TryGetValue((Template)changed[i], out HashSet<Template>? holders))
                changed.AddRange(holders.Where(holder => !changed.Contains(holder)));
        return changed;
    }

    /// <summary>The kind of part that a field leads to inside its template, or null for all other fields.</summary>
    internal static Type? PartType(Type field, out bool several)
    {
        several = false;
        if (field.IsValueType || field == typeof(string))
            return null; // Most are, and the rest takes its time.
        Type part = field;
        if (field.IsArray)
            part = field.GetElementType()!; // An array always has one.
        else if (
            field.IsGenericType
            && field.GetGenericArguments() is [var element]
            && field.IsAssignableTo(typeof(IEnumerable))
        )
            part = element;
        several = part != field;
        return part == typeof(SceneObject) || part.IsAssignableTo(typeof(Component)) ? part : null;
    }

    /// <summary>The tag GoldButton means the file gold-button.xml, and NPCShop means npc-shop.xml.</summary>
    public static string FileName(string tag)
    {
        var name = new StringBuilder();
        for (int i = 0; i < tag.Length; i++)
        {
            bool isBeforeSmall = i + 1 < tag.Length && char.IsLower(tag[i + 1]);
            if (i > 0 && char.IsUpper(tag[i]) && (!char.IsUpper(tag[i - 1]) || isBeforeSmall))
                name.Append('-');
            name.Append(char.ToLowerInvariant(tag[i]));
        }
        return name.ToString();
    }
}
