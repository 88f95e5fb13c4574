using Engine;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

public sealed class AgeGateTests
{
    /// <summary>A dead line is no answer to a question of age.</summary>
    [Theory]
    [InlineData("KR", false, "first", true)]
    [InlineData("KR", false, "second", false)]
    [InlineData("KR", true, "", true)]
    [InlineData("JP", false, "", true)]
    [InlineData("", false, "", null)]
    public void Only_Koreans_are_asked_and_only_once(string country, bool isKnown, string answer, bool? passes)
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn();
        if (country.Length == 0)
            driver.Server.IsCut = true;
        else
            driver.Ask(ct => BackendClients.Account.SetCountryAsync(new() { country = country }, ct));
        if (isKnown)
            driver.Ask(ct => BackendClients.Account.SetAgeVerifiedAsync(new() { ageVerified = true }, ct));
        GuestQuestion question = driver.Content.Get<Template>("castle-asks").Copy().Get<GuestQuestion>();
        Assert.True(driver.Ask(_ => AgeGateController.EnsurePassedAsync(question)));
        Task<bool> asked = AgeGateController.Ask(question);
        if (answer.Length > 0)
        {
            driver.StepUntil(() => question.Object.IsActive, 3);
            driver.Run(0.3f);
            driver.Click(answer == "first" ? question.first : question.second);
        }
        if (passes is { } expected)
            Assert.Equal(expected, driver.Ask(_ => asked));
        else
            Assert.Throws<BackendCallException>(() => driver.Ask(_ => asked));
    }
}
