/*
 * Tests that awaited work returns to the game that started it and to no other, and that a task can
 * be bound to the life of a component. Continuations wait in a queue that Step empties, so the
 * tests look both before and after a step. The first test runs many games in turn on one thread
 * and lets answers arrive late; the second ends a component's life in four ways and watches its
 * Lifetime token.
 */
using Engine;
using Xunit;

public sealed class TaskQueueTests
{
    readonly TestLog _log = new();

    [Fact]
    public void No_answer_reaches_another_game()
    {
        const int Restarts = 1000;
        var late = new List<TaskCompletionSource<int>>();
        int strangers = 0;
        for (int restart = 0; restart < Restarts; restart++)
        {
            using var game = new Game(log: _log);
            var gold = new Account();
            game.Add(gold);
            // The server answers whoever asked before the restart: one in the middle of the game's own work, the others
            // as from a thread without one.
            late.ForEach(request => Answer(request, isHere: request == late[0]));
            late.Clear();
            TaskCompletionSource<int> inTime = Ask(),
                unread = Ask();
            // These three stay open when this game ends and are answered in the next round, when
            // another game runs.
            late.AddRange([Ask(), Ask(), Ask()]);
            Answer(inTime, isHere: false);
            game.Step();
            // Of all the answers so far just inTime may pay here, and each pays 1. A late one from
            // the game before would make it more.
            Assert.Equal(1, gold.Paid);
            // This answer still waits in the queue when the game ends.
            Answer(unread, isHere: false);
        }
        Assert.Equal(0, strangers);
        Assert.Empty(_log.Errors);

        TaskCompletionSource<int> Ask()
        {
            var request = new TaskCompletionSource<int>();
            // The await in Buy captures the context of the game that is current now, so its answer
            // is bound to that game wherever it is given.
            Buy(request.Task, Game.Current).Watch("a purchase");
            return request;
        }

        async Task Buy(Task<int> answer, Game asked)
        {
            int price = await answer;
            if (Game.Running != asked)
                Interlocked.Increment(ref strangers);
            else
                Game.Of<Account>().Paid += price;
        }

        static void Answer(TaskCompletionSource<int> request, bool isHere)
        {
            SynchronizationContext? here = SynchronizationContext.Current;
            // With no context set, SetResult behaves as on a foreign thread, and the continuation
            // has to go through the queue of the game that asked. The old context is put back
            // afterwards for the rest of the test.
            if (!isHere)
                SynchronizationContext.SetSynchronizationContext(null);
            request.SetResult(1);
            SynchronizationContext.SetSynchronizationContext(here);
        }
    }

    [Theory]
    [InlineData("destroyed")]
    [InlineData("taken off")]
    [InlineData("pooled")]
    [InlineData("never active")]
    public void A_task_can_end_with_the_life_of_its_component(string end)
    {
        using var game = new Game(log: _log);
        var thing = new SceneObject("shop") { IsOn = end != "never active" };
        Shop shop = thing.Add<Shop>();
        // Kept in a local because the token belongs to one life: after pooling, the property gives
        // a new one that is not cancelled.
        CancellationToken lifetime = shop.Lifetime;
        bool wasCancelled = false;
        Load().Watch("the offers");
        thing.IsOn = false;
        // Switching off is not the end of a life, so work goes on while the object is hidden.
        Assert.False(lifetime.IsCancellationRequested);

        if (end == "taken off")
            thing.Remove(shop);
        else if (end == "pooled")
            thing.BeginNextLife();
        else
            thing.Destroy();
        Assert.True(lifetime.IsCancellationRequested);
        Assert.Equal(end != "pooled", shop.Lifetime.IsCancellationRequested);
        // The token is cancelled at once, but the catch block in Load runs as queued work and so
        // waits for the next step.
        Assert.False(wasCancelled);
        game.Step();
        Assert.True(wasCancelled);

        async Task Load()
        {
            try
            {
                await Task.Delay(Timeout.InfiniteTimeSpan, lifetime);
            }
            catch (OperationCanceledException)
            {
                wasCancelled = true;
            }
        }
    }

    sealed class Account
    {
        public int Paid { get; set; }
    }

    sealed class Shop : Component;
}
