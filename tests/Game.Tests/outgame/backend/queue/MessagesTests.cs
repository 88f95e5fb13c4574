using OutGame.Backend;
using Xunit;

public sealed class MessagesTests
{
    /// <summary>
    /// Without one, the server never hears of it, and the game believes that it is done. One that no kind names was
    /// forgotten, or another stands in its place.
    /// </summary>
    [Fact]
    public void Each_kind_of_message_has_a_class_and_each_class_a_kind()
    {
        Type unknown = Messages.Of((QueueItemType)(-1)).GetType();
        Assert.Equal(
            typeof(Message)
                .Assembly.GetTypes()
                .Where(type => type.IsSubclassOf(typeof(Message)) && !type.IsAbstract && type != unknown)
                .ToHashSet(),
            Enum.GetValues<QueueItemType>().Select(static kind => Messages.Of(kind).GetType()).ToHashSet()
        );
    }
}
