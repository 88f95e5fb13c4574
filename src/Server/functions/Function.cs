using System.Collections.Frozen;
using System.Reflection;

namespace Server;

/// <summary>
/// A function of the server that games can call: a method with a <see cref="FunctionAttribute"/>. It reads the request,
/// calls the method, and stores the answer under the request's key, so that a repeated request changes nothing.
/// </summary>
sealed class Function
{
    const int LongestKey = 1000;

    /// <summary>
    /// How long answers are stored. Only a device whose last answer was lost, and that was then switched off for longer
    /// than this, would repeat a request that is no longer recognised.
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
        bool fits =
            method.IsStatic
            && accounts == (asked.Other is null ? 1 : 2)
            && takes.Length <= accounts + 1
            && method.ReturnType.IsClass;
        if (!fits)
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
        _key = KeyFieldsOf(_request, asked);
        _isAccepted = Field<bool>(method.ReturnType, "ok");
        _repeats = new(method, _request, asked);
    }

    /// <summary>All functions by their exact names. Each one is prepared when it is first called.</summary>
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

    /// <summary>The request that the text contains; null for a function that takes none.</summary>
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

    /// <summary>
    /// The id of the second account that the request names; null if the function changes only the caller's.
    /// </summary>
    public string? OtherOf(object? asked) => (string?)_other?.GetValue(asked);

    /// <summary>
    /// The entries that the next call will probably read: all that earlier calls have read, and the answer stored under
    /// the request's key.
    /// </summary>
    public IReadOnlyList<string> Expects(object? asked) =>
        KeyOf(asked) is { Length: > 0 } key ? [.. _read, Kept(key)] : _read;

    /// <summary>
    /// Calls the method and returns its answer as text. If a request with the same key was accepted before, the stored
    /// answer is returned instead, and nothing changes.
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
        // A refusal isn't stored: the same request may be granted later.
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

    /// <summary>The fields that tell one request from another; none if each call counts as a new one.</summary>
    static FieldInfo[] KeyFieldsOf(Type? request, FunctionAttribute asked)
    {
        if (asked.KnowsRepeats)
            return [];
        if (asked.Key.Count == 0)
            return request?.GetField("idempotencyKey") is { } usual ? [usual] : [];
        // Throws for a misspelt field. Ignoring it would let repeated requests be granted again.
        return
        [
            .. asked.Key.Select(name =>
                request?.GetField(name) ?? throw new InvalidOperationException($"{request} has no {name}.")
            ),
        ];
    }

    // The name under which an answer is stored. Names of records have no slash, so the two can't collide.
    string Kept(string key) => $"{Name}/{key}";

    /// <summary>The key of a request; empty if it has none, and then each call counts as a new one.</summary>
    string KeyOf(object? asked) =>
        _key is [var first, ..] && first.GetValue(asked) is string { Length: > 0 }
            ? string.Join('/', _key.Select(field => field.GetValue(asked)))
            : "";
}
