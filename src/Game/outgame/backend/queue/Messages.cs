using System.Collections.Frozen;
using System.Reflection;
using Engine;

namespace OutGame.Backend;

/// <summary>Leads from each kind of message to its class.</summary>
public static class Messages
{
    static readonly FrozenDictionary<QueueItemType, Message> _all = Find().ToFrozenDictionary();
    static readonly Message _unknown = new Unknown();

    public static IReadOnlyList<QueueItemType> Kinds => _all.Keys;

    public static Message Of(QueueItem item) => Of(item.type);

    public static Message Of(QueueItemType kind) => _all.GetValueOrDefault(kind, _unknown);

    /// <exception cref="ArgumentException">Two classes stand for the same kind.</exception>
    static Dictionary<QueueItemType, Message> Find()
    {
        Dictionary<QueueItemType, Message> found = [];
        foreach (
            Type type in typeof(Message).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Message)))
        )
            if (type.GetCustomAttribute<MessageAttribute>() is { } meant)
            {
                var message = (Message)Activator.CreateInstance(type)!; // Only a Nullable becomes null.
                foreach (QueueItemType kind in meant.Kinds)
                    found.Add(kind, message);
            }
        return found;
    }

    /// <summary>A newer release has left the message, and this one doesn't know what it means.</summary>
    sealed class Unknown : Message
    {
        public override Task<ExecuteResult> Send(QueueItem item, CancellationToken ct)
        {
            Log.Warning($"[queue] there is no message of kind {(int)item.type}");
            return Task.FromResult(ExecuteResult.DeadLetter);
        }

        public override Task Undo(QueueItem item) => Task.CompletedTask;
    }
}
