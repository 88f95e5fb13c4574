using System.Reflection;

namespace Server;

/// <summary>
/// Decides what is stored of a function's answer, and restores the answer when the request is repeated. Long fields
/// that the answer copies from the request aren't stored, since the repeated request contains them again.
/// </summary>
sealed class Repeats
{
    const int LongestEcho = 100;

    readonly Type _answer;
    readonly FieldInfo[] _repeatMarks;

    /// <inheritdoc cref="FunctionAttribute.Again"/>
    readonly MethodInfo? _again;
    readonly bool _tellsAnew;

    /// <inheritdoc cref="FunctionAttribute.Fresh"/>
    readonly FieldInfo? _fresh;

    /// <summary>Fields that the request and the answer have in common.</summary>
    readonly (FieldInfo Asked, FieldInfo Told)[] _echoes;

    public Repeats(MethodInfo method, Type? request, FunctionAttribute asked)
    {
        _answer = method.ReturnType;
        if (asked.Again is { } again)
        {
            _again = Beside(typeof(Account), _answer)
                ?? Beside(typeof(Account))
                ?? throw new InvalidOperationException($"{asked.Name} has no {again}.");
            _tellsAnew = _again.GetParameters().Length == 1;

            // A function is found by searching the classes, so it has one.
            MethodInfo? Beside(params Type[] takes) =>
                method.DeclaringType!.GetMethod(
                    again,
                    BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public,
                    takes
                );
        }
        if (asked.Fresh is { } fresh)
            _fresh = _answer.GetField(fresh) ?? throw new InvalidOperationException($"{_answer.Name} has no {fresh}.");
        _echoes =
        [
            .. from told in _answer.GetFields()
            where !told.FieldType.IsValueType
            let own = request?.GetField(told.Name)
            where own?.FieldType == told.FieldType
            select (own, told),
        ];
        _repeatMarks =
        [
            .. new[]
            {
                Function.Field<bool>(_answer, "idempotent"),
                Function.Field<bool>(_answer, "rewardIdempotent"),
            }.OfType<FieldInfo>(),
        ];
    }

    // CreateInstance returns null only for Nullable<T>.
    public static object New(Type record) => Activator.CreateInstance(record)!;

    /// <summary>The text to store for an answer.</summary>
    /// <param name="text">The whole answer as text.</param>
    public string Cut(object answer, string text, object? asked, WireJson json)
    {
        if (_tellsAnew)
            return "";
        return TryCut(answer, asked) ? json.Write(answer) : text;
    }

    /// <summary>The answer to a repeated request.</summary>
    /// <param name="first">The stored text of the first answer.</param>
    public string Tell(Account account, object? asked, string first, WireJson json)
    {
        if (_repeatMarks.Length == 0 && _again is null && _echoes.Length == 0)
            return first;
        object answer = New(_answer);
        if (!_tellsAnew)
        {
            foreach ((FieldInfo own, FieldInfo told) in _echoes)
                told.SetValue(answer, own.GetValue(asked));
            json.ReadInto(first, answer);
        }
        answer = _again?.Invoke(
            null,
            BindingFlags.DoNotWrapExceptions,
            null,
            _tellsAnew ? [account] : [account, answer],
            null
        ) ?? answer;
        foreach (FieldInfo field in _repeatMarks)
            field.SetValue(answer, true);
        return json.Write(answer);
    }

    /// <summary>Removes the fields that needn't be stored; false if there are none.</summary>
    bool TryCut(object answer, object? asked)
    {
        bool isCut = _fresh is not null;
        _fresh?.SetValue(answer, null);
        foreach ((FieldInfo own, FieldInfo told) in _echoes)
        {
            if (
                told.GetValue(answer) is not { } echo
                || echo is string { Length: <= LongestEcho }
                || !ReferenceEquals(echo, own.GetValue(asked))
            )
                continue;
            told.SetValue(answer, null);
            isCut = true;
        }
        return isCut;
    }
}
