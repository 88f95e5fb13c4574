/*
 * Checks that news of floors reaches a follower once each and in order, though answers are late or
 * refused. A handler in place of the server notes what it accepts, and the test moves time past
 * the tries.
 */
using Engine;
using Xunit;

public sealed class CloudSyncTests
{
    /// <summary>The game sends its news that often.</summary>
    const int SecondsBetweenTries = 10;

    /// <summary>The answers may take longer than the time to the next try, or be refused.</summary>
    [Fact]
    public void Whoever_follows_a_run_hears_of_each_floor_once_and_in_order()
    {
        var listener = new Listener();
        using GameDriver driver = GameDriver.Start("dim", server: listener);
        CloudSyncManager told = driver.Manager<CloudSyncManager>();
        // Queued before there is an address, and again after it. Still, 3>4 may be heard only
        // once.
        told.EnqueueAdvanceFloor(1, 2, 3, 4);
        driver.Run(SecondsBetweenTries + 1);
        // Nobody has said yet where to send it.
        Assert.Empty(listener.Heard);
        Game.Of<KeyValueStore>().SetText(CloudSyncManager.AddressKey, "https://follower.example/runs/");
        told.EnqueueAdvanceFloor(1, 2, 3, 4);
        told.EnqueueAdvanceFloor(1, 2, 4, 5);
        // Two seconds longer than the time between tries, so the next try falls due while the
        // first is unanswered.
        driver.Server.DelaySeconds = SecondsBetweenTries + 2;
        driver.Run(3 * SecondsBetweenTries);
        driver.Server.DelaySeconds = 0;
        // A refused floor must be kept and sent again after the listener has recovered.
        listener.IsBroken = true;
        told.EnqueueAdvanceFloor(1, 2, 5, 6);
        driver.Run(SecondsBetweenTries + 1);
        listener.IsBroken = false;
        driver.Run(SecondsBetweenTries + 2);
        Assert.Equal(["3>4", "4>5", "5>6"], listener.Heard);
    }

    sealed class Listener : HttpMessageHandler
    {
        public List<string> Heard { get; } = [];
        public bool IsBroken { get; set; }

        /// <summary>
        /// Refuses before it notes anything, so Heard holds only floors that were accepted.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            Assert.Equal("https://follower.example/runs/progress/advance_floor", $"{request.RequestUri}");
            if (IsBroken)
                return new(System.Net.HttpStatusCode.InternalServerError);
            using var floor = System.Text.Json.JsonDocument.Parse(await request.Content.ReadAsStringAsync(ct));
            Heard.Add($"{floor.RootElement.GetProperty("fromFloor")}>{floor.RootElement.GetProperty("toFloor")}");
            return new();
        }
    }
}
