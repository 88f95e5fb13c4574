using Engine;

/// <summary>
/// Watches a game and remembers what lies on its disk, each time that changes: whoever kills the game, or loses his
/// power, finds one of these at his next start.
/// </summary>
public sealed class KilledDisks
{
    readonly List<(double At, ForgetfulFiles Disk)> _found = [];

    public KilledDisks(GameDriver driver, ForgetfulFiles disk)
    {
        byte[] newest = [];
        driver.Game.StepBegins += () =>
        {
            if (disk.Read(SaveLoadDataManager.FileName) is not { } save || newest.AsSpan().SequenceEqual(save))
                return;
            newest = save;
            var copy = new ForgetfulFiles();
            foreach (string name in disk.Names())
                if (disk.Read(name) is { } file)
                    copy.Write(name, file);
            _found.Add((driver.Game.Clock.RealTime, copy));
        };
    }

    /// <summary>The disks, each with the second from which on it was so.</summary>
    public IReadOnlyList<(double At, ForgetfulFiles Disk)> Found => _found;
}
