using System.Globalization;
using Engine;

/// <summary>
/// Keeps how often the hero was hit in the run. Each hit is written at once, in a small file of its own, since writing
/// a whole save in the midst of a fight would be felt.
/// </summary>
public sealed class CountedHits : IDisposable
{
    readonly SafeFile _file = new(Game.Of<IFiles>(), "run-hits.txt");
    readonly DiskWriter _writer = new();

    public static CountedHits Instance => Game.Own<CountedHits>();

    public void Keep(string runId, int hits) =>
        _writer
            .Write(_file, string.Create(CultureInfo.InvariantCulture, $"{runId} {hits}"))
            .Watch("writing how often the hero was hit");

    /// <summary>The hits of that run; 0 when none were kept.</summary>
    public int Of(string runId)
    {
        _writer.Finish();
        string[]? parts = _file.Read(static text => text.Split(' ') is [_, _] both ? both : null);
        return
            parts?[0] == runId && int.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out int kept)
            ? kept
            : 0;
    }

    /// <summary>The program may end with the game.</summary>
    public void Dispose() => _writer.Finish();
}
