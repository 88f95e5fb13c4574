using System.Reflection;
using System.Reflection.Metadata;

/// <summary>
/// Our own classes by their plain names. The names come from the metadata: asking for all types would load thousands of
/// them and take longer than reading the content.
/// </summary>
sealed class ContentClasses
{
    readonly Dictionary<string, List<Known>> _byName = [];

    public unsafe ContentClasses(IEnumerable<Assembly> assemblies)
    {
        foreach (Assembly assembly in assemblies)
        {
            if (!assembly.TryGetRawMetadata(out byte* start, out int length))
                throw new NotSupportedException($"{assembly} has no metadata.");
            var names = new MetadataReader(start, length);
            foreach (TypeDefinitionHandle handle in names.TypeDefinitions)
                Add(assembly, names, handle);
        }
    }

    /// <summary>The classes of records that have files.</summary>
    public List<Type> InFolders { get; } = [];

    /// <summary>
    /// The class of that name that may stand where `expected` is asked for, or null and what is wrong.
    /// </summary>
    public Type? Find(string name, Type expected, out string problem)
    {
        problem = "";
        if (!_byName.TryGetValue(name, out List<Known>? known))
        {
            problem = $"there is no class \"{name}\"";
            return null;
        }
        // Nearly always there is one class of that name.
        if (known is [{ Type: { IsAbstract: false } single }] && single.IsAssignableTo(expected))
            return single;
        List<Type> fitting = known.ConvertAll(one => one.Type).FindAll(type => type.IsAssignableTo(expected)),
            real = fitting.FindAll(type => !type.IsAbstract);
        problem =
            real.Count > 1 ? $"there are several classes {name}: {string.Join(" and ", real)}"
            : fitting.Count > 0 ? $"{name} only stands for several classes; name one of them"
            : $"{name} is no {expected.Name}";
        return real is [var only] ? only : null;
    }

    void Add(Assembly assembly, MetadataReader names, TypeDefinitionHandle handle)
    {
        TypeDefinition type = names.GetTypeDefinition(handle);
        string name = names.GetString(type.Name);
        // Made by the compiler.
        if (name.StartsWith('<'))
            return;
        if (!_byName.TryGetValue(name, out List<Known>? known))
            _byName[name] = known = [];
        var found = new Known(assembly, names, handle);
        known.Add(found);
        foreach (CustomAttributeHandle attribute in type.GetCustomAttributes())
            if (IsFolder(names, names.GetCustomAttribute(attribute).Constructor))
                InFolders.Add(found.Type);
    }

    static string FullName(MetadataReader names, TypeDefinition type)
    {
        string name = names.GetString(type.Name);
        if (type.GetDeclaringType() is { IsNil: false } outer)
            return FullName(names, names.GetTypeDefinition(outer)) + "+" + name;
        return type.Namespace.IsNil ? name : names.GetString(type.Namespace) + "." + name;
    }

    static bool IsFolder(MetadataReader names, EntityHandle constructor)
    {
        if (constructor.Kind == HandleKind.MethodDefinition)
            return names.StringComparer.Equals(
                names
                    .GetTypeDefinition(
                        names.GetMethodDefinition((MethodDefinitionHandle)constructor).GetDeclaringType()
                    )
                    .Name,
                nameof(FolderAttribute)
            );
        EntityHandle owner = names.GetMemberReference((MemberReferenceHandle)constructor).Parent;
        // The owner of a generic attribute is no plain reference.
        return owner.Kind == HandleKind.TypeReference
            && names.StringComparer.Equals(
                names.GetTypeReference((TypeReferenceHandle)owner).Name,
                nameof(FolderAttribute)
            );
    }

    /// <summary>Loaded when first asked for. Two threads may both do it, and find the same.</summary>
    sealed class Known(Assembly assembly, MetadataReader names, TypeDefinitionHandle type)
    {
        Type? _type;

        // Never null: `true` lets a class that can't be loaded throw.
        public Type Type => _type ??= assembly.GetType(FullName(names, names.GetTypeDefinition(type)), true)!;
    }
}
