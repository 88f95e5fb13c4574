/*
 * Times the reading of one large JSON answer. The set-up writes an envelope with 500 equipment
 * entries once through WireJson, and the benchmark turns that same string back into objects on
 * each call, so the writing isn't measured.
 */
using BenchmarkDotNet.Attributes;

/// <summary>How long the game's thread takes to read the largest answer of the server.</summary>
public class Answers
{
    const int Pieces = 500;

    readonly WireJson _json = new();
    string _equipment = "";

    [GlobalSetup]
    public void SetUp() =>
        _equipment = _json.Write(
            new BackendEnvelope<EquipmentStateResponse>
            {
                ok = true,
                data = new()
                {
                    items =
                    [
                        .. Enumerable
                            .Range(0, Pieces)
                            .Select(i => new EquipmentEntryFb
                            {
                                instanceId = $"{Guid.NewGuid():N}",
                                itemId = 5000 + i,
                                currentRarity = i % 5,
                            }),
                    ],
                    slotLevels = new(),
                },
            }
        );

    /// <summary>
    /// The result is returned because BenchmarkDotNet consumes what a benchmark returns, which
    /// keeps the read from being dropped as unused work.
    /// </summary>
    [Benchmark(Description = "Reading 500 pieces of equipment")]
    public object? Equipment() => _json.Read<BackendEnvelope<EquipmentStateResponse>>(_equipment);
}
