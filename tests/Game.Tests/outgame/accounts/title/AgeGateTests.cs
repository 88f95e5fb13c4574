/*
 * Checks who is asked for his age: players in Korea whose answer the server doesn't know yet. The
 * constructor signs in and copies the question from its template; a test then sets the country on
 * the server and lets AgeGateController ask, which gives true if the player may go on.
 */
using Engine;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

public sealed class AgeGateTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly GuestQuestion _question;

    public AgeGateTests()
    {
        _driver.SignIn();
        _question = _driver.Content.Get<Template>("castle-asks").Copy().Get<GuestQuestion>();
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_Korean_is_asked_whether_he_is_old_enough(bool isOldEnough)
    {
        LiveIn("KR");
        Task<bool> asked = AgeGateController.Ask(_question);
        _driver.StepUntil(() => _question.Object.IsActive, 3);
        _driver.Run(0.3f);
        // The first button says that he is old enough and the second that he isn't, and the task
        // ends with that answer.
        _driver.Click(isOldEnough ? _question.first : _question.second);
        Assert.Equal(isOldEnough, _driver.Ask(_ => asked));
    }

    [Theory]
    [InlineData("KR", true)]
    [InlineData("JP", false)]
    public void Nobody_is_asked_twice_and_only_players_in_Korea_are(string country, bool isKnown)
    {
        LiveIn(country);
        if (isKnown)
            _driver.Ask(ct => BackendClients.Account.SetAgeVerifiedAsync(new() { ageVerified = true }, ct));
        // Nobody presses a button, so the answer has to come without the question.
        Assert.True(_driver.Ask(_ => AgeGateController.Ask(_question)));
    }

    [Fact]
    public void A_dead_line_is_no_answer_to_a_question_of_age()
    {
        _driver.Server.IsCut = true;
        // The failure has to reach the caller, because taking it for either true or false would
        // decide his age without him.
        Assert.Throws<BackendCallException>(() => _driver.Ask(_ => AgeGateController.Ask(_question)));
    }

    [Fact]
    public void While_its_switch_is_off_nobody_is_asked()
    {
        LiveIn("KR");
        // Same country and no known answer, but EnsurePassedAsync looks at the switch first, so it
        // passes without a press.
        Assert.True(_driver.Ask(_ => AgeGateController.EnsurePassedAsync(_question)));
    }

    void LiveIn(string country) =>
        _driver.Ask(ct => BackendClients.Account.SetCountryAsync(new() { country = country }, ct));
}
