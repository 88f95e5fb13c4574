using System.Reflection;
using System.Reflection.Emit;

/// <summary>
/// Which types our code puts in for the T of generic methods. It is read from the compiled code, so none can be
/// forgotten.
/// </summary>
sealed class TypeArguments
{
    static readonly IReadOnlyDictionary<short, OpCode> _codes = typeof(OpCodes)
        .GetFields()
        .Select(static field => (OpCode)field.GetValue(null))
        .ToDictionary(static code => code.Value);

    /// <summary>What each T is given; that may be the T of another method.</summary>
    readonly Dictionary<Type, HashSet<Type>> _given = [];

    public TypeArguments(params IEnumerable<Assembly> assemblies)
    {
        foreach (Type type in assemblies.SelectMany(static assembly => assembly.GetTypes()))
        foreach (
            MethodBase method in type.GetMembers(
                    BindingFlags.Static
                        | BindingFlags.Instance
                        | BindingFlags.Public
                        | BindingFlags.NonPublic
                        | BindingFlags.DeclaredOnly
                )
                .OfType<MethodBase>()
        )
            Look(method);
    }

    /// <summary>Also those that reach the method through the T of others, such as one that only passes it on.</summary>
    public HashSet<Type> Of(params IEnumerable<MethodInfo> methods)
    {
        var seen = new HashSet<Type>();
        var next = new Queue<Type>(methods.SelectMany(static method => method.GetGenericArguments()));
        while (next.TryDequeue(out Type? type))
            if (seen.Add(type) && _given.TryGetValue(type, out HashSet<Type>? given))
                foreach (Type one in given)
                    next.Enqueue(one);
        seen.RemoveWhere(static type => type.IsGenericParameter);
        return seen;
    }

    void Look(MethodBase method)
    {
        byte[] code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (int at = 0; at < code.Length; )
        {
            short number = code[at++];
            // The rarer ones have two bytes.
            if (number == 0xFE)
                number = (short)(number << 8 | code[at++]);
            OperandType operand = _codes[number].OperandType;
            if (operand is OperandType.InlineMethod or OperandType.InlineField or OperandType.InlineTok)
                Note(
                    method.Module.ResolveMember(
                        BitConverter.ToInt32(code, at),
                        method.DeclaringType.GetGenericArguments(),
                        method.IsGenericMethod ? method.GetGenericArguments() : null
                    )
                );
            at += operand switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }

    void Note(MemberInfo used)
    {
        if (used is MethodInfo { IsGenericMethod: true } method)
            Note(method.GetGenericMethodDefinition().GetGenericArguments(), method.GetGenericArguments());
        // The compiler makes such a class of a lambda or a routine in a generic method.
        if (used.DeclaringType is { IsGenericType: true } type)
            Note(type.GetGenericTypeDefinition().GetGenericArguments(), type.GetGenericArguments());
    }

    void Note(Type[] parameters, Type[] given)
    {
        for (int i = 0; i < given.Length; i++)
            if (!_given.TryAdd(parameters[i], [given[i]]))
                _given[parameters[i]].Add(given[i]);
    }
}
