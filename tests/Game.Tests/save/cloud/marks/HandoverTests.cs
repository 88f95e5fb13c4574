using Xunit;

/// <summary>What two saves tell about the runs that went from one device to the other.</summary>
public sealed class HandoverTests : IDisposable
{
    /// <summary>A camp asks the game for its records.</summary>
    readonly SavedGame _game = new SavedGame().Load();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Places are a camp with a number for its preparations, or a run with its floor. A star is a break after which it
    /// has gone on.
    /// </summary>
    /// <param name="copied">Where he stood here when the newest copy was made.</param>
    /// <param name="here">Where he stands here now.</param>
    /// <param name="there">Where he stands in the other device's save.</param>
    /// <param name="answers">What is true if the other device has gone on from that copy.</param>
    /// <param name="otherwise">What is true if it hasn't.</param>
    [Theory]
    [InlineData("camp 1", "camp 1", "camp 2", "IsLeftBehind", "")]
    [InlineData("camp 1", "camp 2", "camp 1", "", "")]
    [InlineData("camp 1", "camp 1", "run 3", "IsLeftBehind", "")]
    [InlineData("camp 1", "run 3", "camp 1", "", "")]
    [InlineData("run 3", "run 3", "run 3", "IsLeftBehind", "")]
    [InlineData("run 3", "run 3", "run 4", "IsLeftBehind IsFurtherThere", "IsFurtherThere")]
    [InlineData("run 3", "run 5", "run 4", "", "")]
    [InlineData("run 3", "run 4", "run 5", "IsFurtherThere", "IsFurtherThere")]
    [InlineData("run 3", "run 4", "challenge 5", "", "")]
    [InlineData("run 3", "camp 1", "run 3", "HasEndedHere", "")]
    [InlineData("run 3", "camp 1", "run 4", "HasEndedHere", "")]
    [InlineData("run 3", "camp 1", "challenge 4", "", "")]
    [InlineData("challenge 3", "camp 1", "challenge 3", "HasEndedHere", "")]
    [InlineData("challenge 3", "camp 1", "challenge 4", "", "")]
    [InlineData("run 3", "run 3", "camp 1", "IsLeftBehind HasEndedThere", "")]
    [InlineData("run 3", "run 4", "camp 1", "HasEndedThere", "")]
    [InlineData("run 3 *", "run 4 *", "camp 1", "", "")]
    [InlineData("challenge 3", "challenge 4", "camp 1", "", "")]
    public void Two_saves_tell_where_a_run_has_gone_on_or_ended(
        string copied,
        string here,
        string there,
        string answers,
        string otherwise
    )
    {
        GameSaveData saveHere = Read("here", here),
            saveThere = Read("there", there);
        saveHere.local.serverCopy.run = $"{new NewestCopy(CopiedPlace.Of(Read("here", copied).activeRun))}";
        Assert.Equal(otherwise, Answers(new(saveHere, saveThere)));
        saveThere.local.serverCopy.from = saveHere.local.serverCopy.Name;
        Assert.Equal(answers, Answers(new(saveHere, saveThere)));
    }

    static string Answers(Handover handover) =>
        string.Join(
            ' ',
            new (string Name, bool IsTrue)[]
            {
                (nameof(handover.IsLeftBehind), handover.IsLeftBehind),
                (nameof(handover.IsFurtherThere), handover.IsFurtherThere),
                (nameof(handover.HasEndedHere), handover.HasEndedHere),
                (nameof(handover.HasEndedThere), handover.HasEndedThere),
            }
                .Where(static answer => answer.IsTrue)
                .Select(static answer => answer.Name)
        );

    static GameSaveData Read(string device, string state)
    {
        string[] words = state.Split(' ');
        int number = int.Parse(words[1]);
        GameSaveData save = NewSave.Create();
        save.local.serverCopy = new() { device = device, number = 1 };
        ActiveRunData run = save.activeRun;
        run.progress.currentStage = words[0] == "camp" ? StageType.Camp : StageType.Prison;
        if (words[0] == "camp")
        {
            run.progress.campBlessSeed = number;
            return save;
        }
        run.runInProgress = true;
        run.runId = words[0];
        run.progress.gameMode = words[0] == "challenge" ? GameModeType.Classic : GameModeType.Normal;
        run.progress.currentFloorInStage = number;
        run.continueUsedCount = words.Length > 2 ? 1 : 0;
        return save;
    }
}
