/*
 * Checks what a list shows while its question is open, answered, refused or out of date. Seen
 * turns the visible face into one word or sentence, and the tests compare it after each change.
 * Some tests choose a prepared face by its tab; others go through Ask and Answer, where the test
 * itself holds each answer back and completes it by its number. Both helpers then run the driver
 * for a moment so that the list can follow.
 */
using OutGame.Backend;
using Xunit;

public sealed class FacesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly PlaygroundList _list;
    /// <summary>
    /// One source for each question, in the order asked, so that index 0 is the oldest. A source
    /// can be completed only once.
    /// </summary>
    readonly List<TaskCompletionSource<string[]>> _answers = [];
    int _shown;

    public FacesTests()
    {
        _driver.SignIn();
        _list = Popups.Open<PlaygroundList>();
        _driver.Run(0.5f);
    }

    /// <summary>The visible face: the wheel, a sentence, or how many offers there are.</summary>
    string Seen =>
        _list.faces switch
        {
            { waiting.Object.IsActive: true } => "wheel",
            { broken.Object.IsActive: true } faces => faces.why.Value,
            { empty.Object.IsActive: true } => "empty",
            _ => $"{_list.offers.Count}",
        };

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_screen_tells_what_becomes_of_its_question()
    {
        Assert.Equal("14", Seen);
        Choose(ListFace.Waiting);
        // The old offers are gone at once, but the wheel isn't up yet, so Seen falls through to
        // the count.
        Assert.Equal("0", Seen);
        _driver.Run(1);
        Assert.Equal("wheel", Seen);
        _driver.Run(3);
        Assert.Equal("14", Seen);
        Choose(ListFace.Empty);
        Assert.Equal("empty", Seen);
        Choose(ListFace.Failed);
        Assert.Equal("This couldn't be loaded.", Seen);
        Choose(ListFace.Offline);
        Assert.Equal("You need an internet connection to play.", Seen);
        _driver.Server.IsCut = false;
        _driver.Click(_list.faces.retry);
        _driver.Run(1);
        Assert.Equal("14", Seen);
    }

    [Fact]
    public void An_answer_that_comes_after_the_next_question_is_dropped()
    {
        Ask();
        Ask();
        // The first question is answered while the second is open: nothing may be shown. The
        // second answer then brings two rows, not three.
        Answer(0, "late");
        Assert.Equal((0, 2), (_shown, _answers.Count));
        Answer(1, "a", "b");
        Assert.Equal((2, "2"), (_shown, Seen));
    }

    [Fact]
    public void An_answer_that_comes_to_a_closed_list_is_dropped()
    {
        Ask();
        _list.Close();
        _driver.Run(1);
        Answer(0, "late");
        Assert.Equal((0, 1), (_shown, _answers.Count));
    }

    [Fact]
    public void A_list_that_knows_its_content_when_it_opens_again_asks_nothing()
    {
        Ask();
        _list.Close();
        _driver.Run(1);
        _list.Open();
        // Filled directly, without a question. The one answer still counted is that of the Ask
        // above.
        _list.faces.Fill(_list.offers, ["known"], (PlaygroundOffer _, string _) => { });
        _driver.Run(1);
        Assert.Equal((1, "1"), (_answers.Count, Seen));
    }

    [Fact]
    public void What_is_no_list_is_seen_once_there_is_an_answer()
    {
        var answer = new TaskCompletionSource<string>();
        _list.faces.Ask(_list.offers, _ => answer.Task, static _ => { });
        _driver.Run(1);
        Assert.Equal((false, "wheel"), (_list.offers.IsActive, Seen));
        answer.SetResult("");
        _driver.Run(0.1f);
        Assert.True(_list.offers.IsActive);

        // Asked again, it stays until the new answer comes.
        answer = new();
        // The question reads the variable when it is called, not when it was handed over, so
        // asking again waits for the new source.
        _list.faces.AskAgain();
        _driver.Run(0.1f);
        Assert.True(_list.offers.IsActive);
        answer.SetException(new BackendApiException("", 200, "ERR_MAIL_NOT_FOUND", "", "", ""));
        _driver.Run(0.1f);
        Assert.Equal((false, "This mail is no longer there."), (_list.offers.IsActive, Seen));
    }

    void Ask()
    {
        _list.faces.Ask(
            _list.offers,
            _ =>
            {
                _answers.Add(new());
                return _answers[^1].Task;
            },
            static answer => answer,
            (PlaygroundOffer _, string _) => _shown++
        );
        _driver.Run(0.1f);
    }

    void Answer(int question, params string[] offers)
    {
        _answers[question].SetResult(offers);
        _driver.Run(0.1f);
    }

    void Choose(ListFace face)
    {
        // The value of the face serves as index, so the tabs must stand in the order of ListFace.
        _driver.Click(_list.tabs.All[(int)face]);
        _driver.Run(0.1f);
    }
}
