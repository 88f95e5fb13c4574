using OutGame.Backend;
using Xunit;

public sealed class MessagesTests
{
    /// <summary>Without one, the server never hears of it, and the game believes that it is done.</summary>
    [Fact]
    public void Each_kind_of_message_has_a_class() =>
        Assert.Empty(Enum.GetValues<QueueItemType>().Except(Messages.Kinds));
}
