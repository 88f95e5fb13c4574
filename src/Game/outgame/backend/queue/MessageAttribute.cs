namespace OutGame.Backend;

/// <summary>Says which class a kind of message has.</summary>
public sealed class MessageAttribute<T> : MessageAttribute
    where T : Message, new()
{
    internal override Message Make() => new T();
}

[AttributeUsage(AttributeTargets.Field)]
public abstract class MessageAttribute : Attribute
{
    internal abstract Message Make();
}
