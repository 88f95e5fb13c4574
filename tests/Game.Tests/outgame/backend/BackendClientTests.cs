/*
 * Checks what clients keep, forget, rewrite or reject, mostly against an InstantServer that
 * records its requests. A test sets the next answer, calls the client and then compares the result
 * with the requests that were really sent, which shows whether an answer came from memory. Hold
 * and Release keep an answer back, so that two calls can overlap in a fixed order. Only the test
 * of an unknown function goes through the driver's own server and therefore signs in.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What clients do besides asking. What they ask is in <see cref="FunctionTableTests"/>.</summary>
public sealed class BackendClientTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    /// <summary>
    /// An answer that is set counts for one request, and later requests are granted again. Until
    /// holds back the requests that are made while it is set.
    /// </summary>
    readonly InstantServer _server = new();

    /// <summary>
    /// The token of the running test. No test here cancels it, but a run that is stopped ends the
    /// waiting.
    /// </summary>
    static CancellationToken Never => TestContext.Current.CancellationToken;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The refusal isn't kept, the score 1 is, and the report's 2 doesn't replace it. The granted
    /// claim puts 3 in its place, and the refused one leaves that alone. Two of the four reads come
    /// from memory, so seven calls make five requests.
    /// </summary>
    [Fact]
    public async Task Only_a_claim_that_was_granted_changes_what_is_known_of_achievements()
    {
        var client = new FirebaseAchievementBackendClient(_server);
        _server.Answer("""{"ok":false,"error":"ERR_LATER"}""");
        Assert.False((await client.GetStateAsync(new(), false, Never)).ok);
        _server.Answer("""{"ok":true,"achievementScore":1}""");
        Assert.Equal(1, (await client.GetStateAsync(new(), false, Never)).achievementScore);
        _server.Answer("""{"ok":true,"achievementScore":2}""");
        await client.ReportProgressAsync(new(), Never);
        Assert.Equal(1, (await client.GetStateAsync(new(), false, Never)).achievementScore);
        _server.Answer("""{"ok":true,"achievementScore":3}""");
        await client.ClaimTierAsync(new(), Never);
        _server.Answer("""{"ok":false}""");
        await client.ClaimAllAsync(new(), Never);
        Assert.Equal(3, (await client.GetStateAsync(new(), false, Never)).achievementScore);
        Assert.Equal(5, _server.Requests.Count);
    }

    [Fact]
    public async Task Heroes_are_asked_for_again_after_a_refusal()
    {
        var client = new FirebaseCharacterBackendClient(_server);
        _server.Answer("""{"ok":false}""");
        Assert.False((await client.GetAuthorityAsync(false, Never))?.ok);
        Assert.True((await client.GetAuthorityAsync(false, Never))?.ok);
    }

    /// <summary>
    /// The held answer is older than the change, so the client must not hand it out. It asks a
    /// second time before the reader gets a result.
    /// </summary>
    [Fact]
    public void A_purse_that_was_read_before_a_change_is_read_again()
    {
        var client = new FirebaseWalletBackendClient(_server);
        TaskCompletionSource late = Hold();
        Task<WalletKeyResponse> reader = client.GetKeysAsync(Never);
        // Lets later requests through at once; the first one still waits for the held task.
        _server.Until = Task.CompletedTask;
        Assert.True(client.UseReviveAdAsync(null, Never).IsCompletedSuccessfully);
        Release(late);
        Assert.True(reader.IsCompletedSuccessfully);
        Assert.Equal("walletGetKeys walletUseReviveAd walletGetKeys", _server.Asked);
    }

    [Fact]
    public async Task Whatever_a_draw_may_have_changed_is_asked_again()
    {
        var client = new FirebaseGachaBackendClient(_server);
        await client.GetDimensionSummonProgressAsync(false, Never);
        _server.AnswerRaw("""{"ok":false}""");
        // A refusal gives null, yet the progress is forgotten all the same, as the next read shows
        // by asking again.
        Assert.Null(await client.DrawDimensionSummonAsync(new() { appVersion = "1" }, Never));
        Assert.Contains("\"appVersion\":\"1\"", _server.Requests[^1].Body);
        await client.GetDimensionSummonProgressAsync(false, Never);
        await client.GetFreeStatusAsync(false, Never);
        await client.RollAsync(new(), Never);
        await client.GetFreeStatusAsync(false, Never);
        await client.GetDimensionSummonConfigAsync(false, Never);
        // The kept config belongs to one release channel, so another channel makes the client ask
        // again.
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev" });
        await client.GetDimensionSummonConfigAsync(false, Never);
        Assert.Equal(
            "gachaGetDimensionSummonProgress gameGachaDrawDimensionSummon gachaGetDimensionSummonProgress "
                + "gachaGetFreeStatus gachaRoll gachaGetFreeStatus gachaGetDimensionSummonConfig "
                + "gachaGetDimensionSummonConfig",
            _server.Asked
        );
    }

    [Fact]
    public async Task The_login_page_of_a_trains_network_is_no_answer()
    {
        var client = new FirebaseGachaBackendClient(_server);
        _server.AnswerRaw("<html>Welcome on board! Please sign in.</html>");
        // A page that isn't JSON counts as no answer from the server, so callers can treat it like
        // a lost line.
        BackendCallException problem = await Assert.ThrowsAsync<BackendCallException>(() =>
            client.GetDimensionSummonConfigAsync(false, Never)
        );
        Assert.False(problem.IsAnswered);
    }

    /// <summary>
    /// Raids may come as events or as seasons. Events alone are moved into seasons, and if both are
    /// there, seasons win.
    /// </summary>
    [Theory]
    [InlineData("""{"ok":true,"data":{"events":[{"eventId":"a"}]}}""", "a", null)]
    [InlineData("""{"ok":true,"data":{"seasons":[{"eventId":"b"}],"events":[{"eventId":"a"}]}}""", "b", null)]
    [InlineData("""{"ok":true}""", null, null)]
    [InlineData("<p>", null, "404 envelope parse failed: ")]
    [InlineData("null", null, "404 envelope null")]
    [InlineData("""{"ok":false,"error":{"code":"FAILED_PRECONDITION"}}""", null, "0 no error message")]
    public async Task The_camp_opens_without_raids_when_the_server_has_no_word_of_them(
        string text,
        string? raid,
        string? mistake
    )
    {
        var client = new FirebaseBorderBlockadeBackendClient(_server);
        _server.AnswerRaw(text);
        BorderBlockadeGetActiveEventsResponse? answer = await client.GetActiveEventsAsync(null, Never);
        Assert.Equal((raid, null), (answer?.seasons.Single().eventId, answer?.events));
        // Counted before the second call, so it is the mistake that GetActiveEventsAsync logged
        // instead of throwing it.
        Assert.Equal(mistake is null ? 0 : 1, _driver.Log.Warnings.Count);
        _server.AnswerRaw(text);
        // The same text for a call that doesn't swallow mistakes: here the failure reaches the
        // caller.
        Exception? failure = await Record.ExceptionAsync(() => client.GetFrameRewardConfigAsync(new(), Never));
        // Compared by its start, because the parser's own words follow "envelope parse failed: ".
        Assert.StartsWith(
            mistake ?? "",
            failure is null
                ? ""
                : $"{(failure as BackendApiException)?.HttpStatus ?? ((BackendCallException)failure).HttpStatus} "
                    + $"{failure.Message}"
        );
    }

    [Fact]
    public async Task A_raid_bonus_without_an_error_was_given()
    {
        var client = new FirebaseBorderBlockadeBackendClient(_server);
        _server.Answer("""{"grantedAmount":5}""");
        // The answer has no ok field, so the client has to derive it from the missing error.
        Assert.True((await client.ClaimDailyBonusAsync(new(), Never)).ok);
        _server.Answer("""{"error":"ERR_ALREADY_CLAIMED"}""");
        Assert.False((await client.ClaimParticipationBonusAsync(new(), Never)).ok);
    }

    [Fact]
    public async Task Of_a_profile_only_what_changes_is_sent()
    {
        var client = new FirebaseProfileBackendClient(_server);
        await client.UpdateAvatarAsync("", "gold", Never);
        await client.UpdateAvatarAsync("bat", null, Never);
        // An empty or missing id means no change. With neither there is nothing to send, so it
        // throws before a request is made, and only two are recorded below.
        await Assert.ThrowsAsync<InvalidOperationException>(() => client.UpdateAvatarAsync("", null, Never));
        Assert.Equal(
            ["""{"frameId":"gold"}""", """{"avatarId":"bat"}"""],
            _server.Requests.Select(request => request.Body)
        );
    }

    [Fact]
    public async Task Quests_are_asked_for_in_the_players_own_time_zone()
    {
        var request = new QuestClaimRewardRequest { clientUtcOffsetMinutes = 60 };
        await new FirebaseQuestBackendClient(_server).ClaimRewardAsync(request, Never);
        // The client writes into the request it was given: the caller's 60 gives way to the
        // device's own offset, which is 0 here.
        Assert.Equal(0, request.clientUtcOffsetMinutes);
    }

    [Fact]
    public void An_unknown_function_is_refused_as_not_found()
    {
        _driver.SignIn();
        var refused = Assert.Throws<BackendApiException>(() =>
            _driver.Ask(static ct => FirebaseHttpClient.Instance.GetAsync<LeaderboardGetResponse>("noSuchFunction", ct))
        );
        Assert.Equal("NOT_FOUND", refused.Code);
    }

    [Fact]
    public void Each_subject_has_one_client_until_another_is_set()
    {
        var other = new FirebaseStoneBackendClient(_server);
        IStoneBackendClient first = BackendClients.Stone;
        BackendClients.SetStone(other);
        Assert.Same(other, BackendClients.Stone);
        // Null doesn't bring back the first client. The next read makes a new one, which is then
        // kept.
        BackendClients.SetStone(null);
        Assert.NotSame(first, BackendClients.Stone);
        Assert.Same(BackendClients.Stone, BackendClients.Stone);
        Assert.NotSame(FirebaseProfileBackendClient.Instance, BackendClients.Profile);
    }

    [Fact]
    public void All_clients_are_listed_in_one_place()
    {
        // Found by reflection, so a new class that derives directly from BackendClient is checked
        // without a change here.
        Type[] clients =
        [
            .. typeof(BackendClient).Assembly.GetTypes().Where(static type => type.BaseType == typeof(BackendClient)),
        ];
        // The check below would pass on an empty list.
        Assert.NotEmpty(clients);
        // Each client has to fit exactly one property. One that isn't listed fails, and so does
        // one that fits two.
        Assert.All(clients, static client =>
            Assert.Single(typeof(BackendClients).GetProperties(), listed =>
                listed.PropertyType.IsAssignableFrom(client)
            )
        );
    }

    /// <summary>
    /// Requests made from now on wait until the returned source is completed or Until is set anew.
    /// </summary>
    TaskCompletionSource Hold()
    {
        var held = new TaskCompletionSource();
        _server.Until = held.Task;
        return held;
    }

    void Release(TaskCompletionSource held)
    {
        // What waited goes on in the driver's loop, so the loop has to run before the test looks
        // at the result.
        held.SetResult();
        _driver.Run(0.1f);
    }
}
