/*
 * Checks how the client turns what comes back from the startup gate, or the lack of it, into a
 * StartupGateResult. Most tests go through Ask, which adds a fixed platform, version and language
 * to the address, and a ScriptedServer that gives one prepared answer. Another test asks the
 * game's own server with the address that PublicStartupGateUrlResolver builds, and the resolver's
 * rules are checked by themselves as well.
 */
using OutGame.Boot;
using Xunit;

public sealed class PublicStartupGateClientTests
{
    /// <summary>
    /// Chosen so that "1.2.10" is newer only if the parts are compared as numbers: 10 is more than
    /// 9, but as text "1.2.10" sorts before "1.2.9".
    /// </summary>
    const string Version = "1.2.9";

    /// <summary>
    /// Expected texts read as decision, failure reason, title and message. In the first row the
    /// blank title and the empty message give way to "Night" and "Soon"; "Ready" appears only where
    /// a passing answer has no title key.
    /// </summary>
    [Theory]
    // Maintenance comes first, then the version.
    [InlineData(
        """{"maintenance":true,"forceUpdate":true"""
            + ""","title":" ","maintenanceTitle":"Night","message":"","maintenanceMessage":"Soon"}""",
        "BlockedByMaintenance None 'Night' 'Soon'"
    )]
    [InlineData("""{"minimumVersion":"1.3.0","forceUpdateMessage":"New"}""", "BlockedByForceUpdate None '' 'New'")]
    [InlineData("""{"minimumVersion":"1.2.10"}""", "BlockedByForceUpdate None '' ''")]
    [InlineData("""{"minimumVersion":"v1.2"}""", "Passed None 'Ready' ''")]
    [InlineData("""{"minimumVersion":"0.0.1","forceUpdate":true}""", "BlockedByForceUpdate None '' ''")]
    // An absent title isn't an empty one.
    [InlineData("""{"title":""}""", "Passed None '' ''")]
    [InlineData("""{"enabled":true}""", "Passed None 'Ready' ''")]
    // Bare, wrapped, or an error: the names of the keys decide.
    [InlineData("""{"success":true,"data":{"maintenance":true}}""", "BlockedByMaintenance None '' ''")]
    [InlineData("""{"success":false,"error":"E","message":"Gone"}""", "Passed None 'Ready' 'Gone'")]
    [InlineData("""{"success":false,"data":null,"message":"Gone"}""", "FailedTransient InvalidResponse '' 'Gone'")]
    [InlineData("""{"hello":1}""", "FailedTransient InvalidResponse '' '앱 상태 응답을 해석하지 못했습니다.'")]
    [InlineData(" ", "FailedTransient InvalidResponse '' '앱 상태 응답이 비어 있습니다.'")]
    // With such a status even a good body counts for nothing.
    [InlineData(
        """{"maintenance":true}""",
        "FailedTransient NetworkFailed '' '앱 상태를 확인하지 못했습니다. 잠시 후 다시 시도해주세요.'",
        503
    )]
    public void The_names_of_the_keys_decide_what_an_answer_is(string body, string expected, int status = 200)
    {
        var server = new ScriptedServer().Answer(body, status);
        using GameDriver driver = GameDriver.Start(server: server);
        StartupGateResult result = Ask(driver, "https://gate.example/startup-gate-prod.json?a=b");
        Assert.Equal(expected, $"{result.Decision} {result.FailureReason} '{result.Title}' '{result.Message}'");
        // The address keeps its own query, the client's values follow it, and the space in "My
        // Phone" is escaped.
        Assert.Equal("?a=b&platform=My%20Phone&appVersion=1.2.9&language=Korean", server.Requests[0].RequestUri.Query);
    }

    [Fact]
    public void Neither_a_page_without_end_nor_a_missing_address_is_an_answer()
    {
        using GameDriver driver = GameDriver.Start(
            server: new ScriptedServer().Answer(
                """{"maintenance":true,"title":" """ + new string('x', 256 * 1024) + "\"}"
            )
        );
        // The body is complete JSON that would otherwise block for maintenance, so its length
        // alone, over 256 * 1024 characters, makes it invalid.
        Assert.Equal(StartupGateFailureReason.InvalidResponse, Ask(driver, "https://gate.example").FailureReason);
        Assert.Equal(StartupGateFailureReason.MissingEndpoint, Ask(driver, " ").FailureReason);
        // A blank address counts as missing, but text that isn't an address fails only when it is
        // used and ends as Unknown.
        Assert.Equal(StartupGateFailureReason.Unknown, Ask(driver, "no address").FailureReason);
        driver.Server.LostRequests = 1;
        Task<StartupGateResult> lost = new PublicStartupGateClient("https://gate.example").FetchAsync();
        // The client gives up after about 5 seconds: it is still waiting at 4.9 and done by 5.1.
        // The lost request becomes a result, not an exception.
        driver.Run(4.9f);
        Assert.False(lost.IsCompleted);
        driver.StepUntil(() => lost.IsCompleted, maxSeconds: 0.2f);
        Assert.Equal(StartupGateFailureReason.NetworkFailed, driver.Ask(_ => lost).FailureReason);
    }

    [Fact]
    public void The_games_own_server_lets_everybody_pass()
    {
        using GameDriver driver = GameDriver.Start();
        StartupGateResult result = driver.Ask(ct =>
            new PublicStartupGateClient(
                PublicStartupGateUrlResolver.ResolveWithEnvSuffix(
                    OutGame.Backend.BackendEndpoints.FunctionsBaseUrl,
                    out _
                )
            ).FetchAsync()
        );
        Assert.Equal(StartupGateDecision.Passed, result.Decision);
        // A pass can also follow from a failure that is let through; this one has to rest on a
        // real answer.
        Assert.False(result.IsSoftPassTransient);
        Assert.Equal(1, result.RuntimeRevision);
        Assert.Equal(0, result.ForceRestartRevision);
        Assert.Equal("start", result.RunContentPolicy.Revision);
        // Fetching has a side effect: the policy from the answer becomes the one in use, with
        // Remote as its source.
        Assert.Equal(RunContentPolicySource.Remote, RunContentPolicyRuntimeService.Source);
    }

    /// <summary>
    /// A name without an ending gets "-prod", and an address without a file gets the whole name,
    /// placed before any query. An ending such as "-DEV" is kept in whatever case, spaces around
    /// the address go, and a blank one comes back as it was.
    /// </summary>
    [Theory]
    [InlineData("https://a.example/startup-gate.json", "https://a.example/startup-gate-prod.json")]
    [InlineData(" https://a.example/gate/ ", "https://a.example/gate/startup-gate-prod.json")]
    [InlineData("https://a.example/x-DEV.json", "https://a.example/x-DEV.json")]
    [InlineData("https://a.example/gate?key=1", "https://a.example/gate/startup-gate-prod.json?key=1")]
    [InlineData(" ", " ")]
    public void An_address_names_the_file_for_players(string given, string expected) =>
        Assert.Equal(expected, PublicStartupGateUrlResolver.ApplyEnvSuffix(given));

    static StartupGateResult Ask(GameDriver driver, string address) =>
        driver.Ask(_ => new PublicStartupGateClient(address, "My Phone", Version, "Korean").FetchAsync());
}
