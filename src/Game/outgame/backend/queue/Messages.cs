using System.Reflection;
using Engine;

namespace OutGame.Backend;

/// <summary>Leads from each kind of message to its class, as <see cref="QueueItemType"/> names it.</summary>
public static class Messages
{
    public static Message Of(QueueItem item) => Of(item.type);

    /// <summary>
    /// Looks at this kind alone: the queue is asked before the first picture, and all classes would hold that up.
    /// </summary>
    public static Message Of(QueueItemType kind) =>
        typeof(QueueItemType).GetField(kind.ToString())?.GetCustomAttribute<MessageAttribute>()?.Make()
        ?? new Unknown();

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
