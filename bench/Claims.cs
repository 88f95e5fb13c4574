/*
 * Times the adding up of one currency over 200 claims that are still pending. The set-up starts a
 * game, signs a user in and enqueues the claims; the benchmark only reads them, so each call finds
 * the same amount of work.
 */
using BenchmarkDotNet.Attributes;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>How quickly the game adds up gifts that were taken and that the server hasn't confirmed yet.</summary>
public class Claims
{
    const int Waiting = 200;

    GameDriver _driver = null!; // Started by the set-up.

    [GlobalSetup]
    public void Begin()
    {
        _driver = GameDriver.Start("dim");
        // Has to come before the claims are enqueued, or the server could confirm some and fewer
        // would be left to count.
        _driver.Server.IsCut = true;
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = new("a", _ => Task.FromResult<string?>("a")) });
        for (int i = 0; i < Waiting; i++)
            ClaimPendingOverlay
                .EnqueueMailSingleClaim(
                    "a",
                    $"5f0c1d2e-mail-{i}",
                    [new() { itemId = "StarGem", count = 1 }, new() { itemId = "StarSeed", count = 5 }]
                )
                .Watch("taking a gift");
        // Each gift holds one StarGem, so 200 waiting gifts must add up to exactly 200.
        if (ClaimPendingOverlay.GetPendingStarGem() != Waiting)
            throw new InvalidOperationException("The gifts are not under way.");
    }

    [GlobalCleanup]
    public void End() => _driver.Dispose();

    [Benchmark(Description = "What 200 gifts under way will bring")]
    public int Coming() => ClaimPendingOverlay.GetPendingCurrency("StarGem");
}
