namespace Server;

/// <summary>
/// Lets games call this method: `static Response Name(Account account, Request asked)`, or the same without a request.
/// Its changes to the account are saved together with the answer, or not at all.
/// </summary>
/// <param name="name">The name by which games call it.</param>
/// <param name="key">
/// The fields of the request that form its key. A request with the same key is granted only once. Left out, it is
/// "idempotencyKey" if the request has such a field.
/// </param>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FunctionAttribute(string name, params string[] key) : Attribute
{
    public string Name => name;
    public IReadOnlyList<string> Key => key;

    /// <summary>
    /// The field of the request that names a second account. The method then takes that one too: `static Response
    /// Name(Account account, Account other, Request asked)`. Either both accounts are changed or neither. A request can
    /// name any account, so the method has to check what the caller may do there.
    /// </summary>
    public string? Other { get; init; }

    /// <summary>Whether banned accounts may call it as well, for example to learn why they are banned.</summary>
    public bool IsOpenToAll { get; init; }

    /// <summary>
    /// The method itself recognises repeated requests, and answers them by the current state. No answer is stored.
    /// </summary>
    public bool KnowsRepeats { get; init; }

    /// <summary>
    /// The name of a method in the same class that updates the stored answer before it is sent again, because parts of
    /// it may be outdated: `static Response Name(Account account, Response first)`. Left out, the stored answer is sent
    /// unchanged. If the answer only describes the current state, the method can be `static Response Name(Account
    /// account)`, and only the key is stored.
    /// </summary>
    public string? Again { get; init; }

    /// <summary>
    /// The field that <see cref="Again"/> always fills in anew. It isn't stored, which saves space if it is a long
    /// list.
    /// </summary>
    public string? Fresh { get; init; }
}
