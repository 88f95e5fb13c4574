namespace OutGame.Backend;

/// <summary>Says which kinds of messages this class stands for.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class MessageAttribute(params QueueItemType[] kinds) : Attribute
{
    public IReadOnlyList<QueueItemType> Kinds => kinds;
}
