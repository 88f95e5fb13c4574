namespace Server;

/// <summary>
/// Lets the game call this method by that name: `static Response Name(Account account, Request asked)`, or without a
/// request. All that it changes in the account is kept together with its answer, or not at all.
/// </summary>
/// <param name="name">What the game calls it.</param>
/// <param name="key">
/// The fields of the request that tell one wish from another. Each wish is granted once. Left out, it is
/// "idempotencyKey", if there is one.
/// </param>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FunctionAttribute(string name, params string[] key) : Attribute
{
    public string Name => name;
    public IReadOnlyList<string> Key => key;

    /// <summary>
    /// The field of the request that names another account, which then comes second: `static Response Name(Account
    /// account, Account other, Request asked)`. Both are changed or neither. Anybody can name any account: what the
    /// asker may do there is for the function to check.
    /// </summary>
    public string? Other { get; init; }

    /// <summary>Whether an account that may not play can ask too: its owner has to learn why.</summary>
    public bool IsOpenToAll { get; init; }

    /// <summary>
    /// The method itself knows what was granted before, and what it says then depends on how things stand. No answer is
    /// kept.
    /// </summary>
    public bool KnowsRepeats { get; init; }

    /// <summary>
    /// The method beside this one that looks over the first answer when a wish is repeated, since some of what it told
    /// may have changed: `static Response Name(Account account, Response first)`. Left out, the first answer is sent as
    /// it was. An answer that only says how things stand needs none: with `static Response Name(Account account)`
    /// nothing but the key is kept.
    /// </summary>
    public string? Again { get; init; }

    /// <summary>
    /// The field that <see cref="Again"/> always fills anew, so that a long list isn't kept once for each wish.
    /// </summary>
    public string? Fresh { get; init; }
}
