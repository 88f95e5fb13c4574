/// <summary>What lay ready for the next run when a copy of the save was made.</summary>
/// <param name="Runs">
/// How many normal runs were over. Each of them has used up all that was bought, and for the next one he may buy the
/// same.
/// </param>
/// <param name="Text">The <see cref="ReadyThing.NameIn"/> of each thing, with strokes between them.</param>
public sealed record CopiedThings(int Runs, string Text)
{
    public IEnumerable<string> Names => Text.Split('/');

    public static CopiedThings Of(GameSaveData save)
    {
        ActiveRunData run = save.activeRun;
        return new(
            ReadyInventory.RunsBefore(save),
            string.Join('/', ReadyThing.AllIn(run).Select(thing => thing.NameIn(run)))
        );
    }

    /// <summary>Whether he has bought nothing else since then. Whatever was laid is no purchase.</summary>
    public bool HaveAllOf(GameSaveData save) => ReadyThing.AllIn(save.activeRun).All(thing => thing.WasIn(this, save));
}
