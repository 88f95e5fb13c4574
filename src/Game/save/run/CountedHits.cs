using System.Globalization;
using Engine;

/// <summary>
/// How often the hero was hit in the run in play. Each hit is on its way to the disk at once, beside the game and in a
/// small file of its own: a whole save in the midst of a fight would be felt.
/// </summary>
public sealed class CountedHits : IDisposable
{
    readonly SafeFile _file = new(Game.Of<IFiles>(), "run-hits.txt");
    readonly DiskWriter _writer = new();

    public static CountedHits Instance => Game.Own<CountedHits>();

    public void Keep(string runId, int hits) =>
        _writer.Write(_file, string.Create(CultureInfo.InvariantCulture, $"{runId} {hits}"));

    /// <summary>0 for a run without any.</summary>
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
