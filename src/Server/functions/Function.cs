using System.Collections.Frozen;
using System.Reflection;

namespace Server;

/// <summary>One function of the server.</summary>
sealed class Function
{
    const int LongestKey = 1000;

    /// <summary>
    /// A device that was off for longer than this, and whose last answer was lost, would be the only one to ask again.
    /// </summary>
    static readonly TimeSpan _remembers = TimeSpan.FromDays(90);

    readonly MethodInfo _method;
    readonly Type? _request;
    readonly FieldInfo[] _key;
    readonly FieldInfo? _isAccepted;
    readonly FieldInfo? _other;
    readonly Repeats _repeats;
    readonly bool _isOpenToAll;
    IReadOnlyList<string> _read = [];

    Function(MethodInfo method, FunctionAttribute asked)
    {
        Type[] takes = [.. method.GetParameters().Select(parameter => parameter.ParameterType)];
        int accounts = takes.TakeWhile(type => type == typeof(Account)).Count();
        if (
            !method.IsStatic
            || accounts != (asked.Other is null ? 1 : 2)
            || takes.Length > accounts + 1
            || !method.ReturnType.IsClass
        )
            throw new InvalidOperationException(
                $"{method.DeclaringType}.{method.Name} can't be a function: it must be static, take an Account "
                    + "(two if it names another) and perhaps a request, and return an answer."
            );
        Name = asked.Name;
        _method = method;
        _request = takes.ElementAtOrDefault(accounts);
        if (asked.Other is { } other)
            _other = Field<string>(_request, other)
                ?? throw new InvalidOperationException($"{_request} has no {other}.");
        _isOpenToAll = asked.IsOpenToAll;
        _key =
            asked.KnowsRepeats ? []
            : asked.Key.Count > 0 ? [.. asked.Key.Select(KeyField)]
            : _request?.GetField("idempotencyKey") is { } usual ? [usual]
            : [];
        _isAccepted = Field<bool>(method.ReturnType, "ok");
        _repeats = new(method, _request, asked);

        // A wish without its key would be granted twice.
        FieldInfo KeyField(string name) =>
            _request?.GetField(name) ?? throw new InvalidOperationException($"{_request} has no {name}.");
    }

    /// <summary>
    /// All functions that can be asked for. Names are exact, and each function is made ready when it is first asked
    /// for.
    /// </summary>
    public static FrozenDictionary<string, Lazy<Function>> In(IEnumerable<Assembly> assemblies)
    {
        Dictionary<string, Lazy<Function>> all = new(StringComparer.Ordinal);
        foreach (Type type in assemblies.SelectMany(assembly => assembly.GetTypes()))
        foreach (
            MethodInfo method in type.GetMethods(
                BindingFlags.Static
                    | BindingFlags.Instance
                    | BindingFlags.Public
                    | BindingFlags.NonPublic
                    | BindingFlags.DeclaredOnly
            )
        )
            if (
                method.GetCustomAttribute<FunctionAttribute>() is { } asked
                && !all.TryAdd(asked.Name, new(() => new Function(method, asked)))
            )
                throw new InvalidOperationException($"There are two functions {asked.Name}.");
        return all.ToFrozenDictionary(StringComparer.Ordinal);
    }

    public string Name { get; }

    public bool NeedsRequest => _request is not null;

    /// <summary>Null for a function that needs no input.</summary>
    /// <exception cref="RefusedException">The text doesn't fit.</exception>
    public object? ReadRequest(string text, WireJson json)
    {
        if (_request is null)
            return null;
        object asked = json.Fill(Repeats.New(_request), text);
        if (KeyOf(asked).Length > LongestKey)
            throw new RefusedException("INVALID_ARGUMENT", "The idempotencyKey is too long.");
        return asked;
    }

    /// <summary>Null for a function that changes nobody but the asker.</summary>
    public string? OtherOf(object? asked) => (string?)_other?.GetValue(asked);

    /// <summary>
    /// The entries that its next call will probably look for: all that the calls before have read, and the answer under
    /// its key.
    /// </summary>
    public IReadOnlyList<string> Expects(object? asked) =>
        KeyOf(asked) is { Length: > 0 } key ? [.. _read, Kept(key)] : _read;

    /// <summary>
    /// The answer as it is sent. One that was accepted under this key before is repeated, and nothing happens again.
    /// </summary>
    public string Answer(Account account, Account? other, object? asked, WireJson json)
    {
        if (!_isOpenToAll)
            account.Get<AccountProfile>().standing.EnsureMayPlay(account.Now);
        string key = KeyOf(asked),
            kept = Kept(key);
        account.Wish = key;
        if (key.Length > 0 && account.Entries.Find(kept) is { } first)
            return _repeats.Tell(account, asked, first, json);
        List<object?> takes = [account];
        if (other is not null)
            takes.Add(other);
        if (_request is not null)
            takes.Add(asked);
        object answer = _method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [.. takes], null)
            ?? throw new InvalidOperationException($"{Name} gave no answer.");
        if (account.Read.Except(_read).Any())
            _read = [.. account.Read.Union(_read)];
        string text = json.Write(answer);
        // A refusal changes nothing, and what is refused today may be granted tomorrow.
        if (_isAccepted?.GetValue(answer) is false)
            return text;
        account.Save();
        other?.Save();
        if (key.Length > 0)
            account.Keep(kept, _repeats.Cut(answer, text, asked, json), account.Now + _remembers);
        return text;
    }

    public static FieldInfo? Field<T>(Type? type, string name) =>
        type?.GetField(name) is { } field && field.FieldType == typeof(T) ? field : null;

    // No record's name has a slash.
    string Kept(string key) => $"{Name}/{key}";

    /// <summary>Empty when the request can't be told from others.</summary>
    string KeyOf(object? asked) =>
        _key is [var first, ..] && first.GetValue(asked) is string { Length: > 0 }
            ? string.Join('/', _key.Select(field => field.GetValue(asked)))
            : "";
}
