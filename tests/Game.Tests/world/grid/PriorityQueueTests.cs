/*
 * Checks that the smallest priority leaves first and that equal ones keep their order of arrival,
 * so a comes before a2.
 */
using Xunit;

public sealed class PriorityQueueTests
{
    [Fact]
    public void The_queue_gives_the_smallest_first()
    {
        var queue = new PriorityQueue<string>();
        foreach ((string item, int priority) in new[] { ("d", 4), ("b", 2), ("c", 3), ("a", 1), ("a2", 1), ("e", 5) })
            queue.Enqueue(item, priority);
        Assert.Equal("a", queue.Peek());
        // Six items come out although Peek ran before, so peeking removes nothing.
        Assert.Equal(["a", "a2", "b", "c", "d", "e"], Enumerable.Range(0, 6).Select(_ => queue.Dequeue()));
        Assert.Equal("Queue is empty", Assert.Throws<InvalidOperationException>(() => queue.Dequeue()).Message);
        Assert.Throws<InvalidOperationException>(() => queue.Peek());
    }
}
