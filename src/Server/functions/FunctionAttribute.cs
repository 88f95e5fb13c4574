namespace Server;

/// <summary>
/// Lets the game call this method by that name: `static Response Name(Account account, Request asked)`, or without a request. All
/// that it changes in the account is kept together with its answer, or not at all.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class FunctionAttribute(string name) : Attribute
{
    public string Name => name;
}
