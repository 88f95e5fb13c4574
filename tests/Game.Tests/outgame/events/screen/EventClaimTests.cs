/*
 * Checks what a player sees of an event's gifts while a claim is under way. Begin opens an attempt
 * for one owner, event, kind and day, GetDisplay lays it over the status and the balance, and
 * SendAsync passes its request to a given function and ends its Completion. The tests share one
 * feedback object and one event with two claimable gifts; the answers are finished tasks made
 * here, so no time has to run.
 */
using OutGame.Backend;
using Xunit;

/// <summary>What the page of an event shows between the tap on a gift and the answer of the server.</summary>
public sealed class EventClaimTests : IDisposable
{
    const string Login = "login",
        Participation = "participation";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly GenericEventClaimFeedback _claims = new();
    readonly GenericEventStatus _event = new()
    {
        eventId = "e",
        active = true,
        loginEnabled = true,
        loginClaimable = true,
        loginAmount = 5,
        participationEnabled = true,
        participationClaimable = true,
        participationAmount = 7,
        participationOncePerEvent = true,
    };

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void One_gift_is_claimed_at_a_time_and_shown_at_once()
    {
        Begin(Login, "1");
        Assert.Null(Begin(Login, "1"));
        Assert.Null(Begin(Participation, "1"));
        // 100 owned and the login gift of 5 make 105, though nothing has been sent yet.
        Assert.Equal(
            new(105, LoginClaimed: true, ParticipationClaimed: false, Pending: true),
            _claims.GetDisplay("me", _event, 100)
        );
        // int.MaxValue - 2 + 5 would overflow, so the sum stops at int.MaxValue.
        Assert.Equal(int.MaxValue, _claims.GetDisplay("me", _event, int.MaxValue - 2).Balance);
        Assert.Null(_claims.GetPending("somebody else", "e"));
    }

    [Fact]
    public void A_claim_is_sent_once_and_an_answer_about_another_event_is_none()
    {
        GenericEventClaimFeedback.Attempt claim = Begin(Login, "1");
        int sent = 0;
        _ = _claims.SendAsync(claim, Answer);
        _ = _claims.SendAsync(claim, Answer);
        Assert.Equal(1, sent);
        // The answer is ok but names "another" while the claim is for "e", so the claim fails.
        Assert.Equal("The answer to the claim can't be used.", claim.Completion.Exception?.InnerException?.Message);

        Task<GenericEventResponse> Answer(GenericEventRequest _)
        {
            sent++;
            return Task.FromResult(
                new GenericEventResponse
                {
                    ok = true,
                    status = new() { eventId = "another" },
                }
            );
        }
    }

    [Fact]
    public void All_tries_of_one_claim_have_the_same_id()
    {
        // Send ends its attempt before it returns; otherwise the next Begin would give null.
        string first = Send(Login, "1");
        Assert.Equal(first, Send(Login, "1"));
        Assert.NotEqual(first, Send(Login, "2"));
        // The gift for taking part is given once in the whole event.
        Assert.Equal(Send(Participation, "1"), Send(Participation, "2"));
    }

    GenericEventClaimFeedback.Attempt? Begin(string kind, string day) => _claims.Begin("me", _event, kind, day);

    /// <returns>The name of the wish.</returns>
    string Send(string kind, string day)
    {
        GenericEventClaimFeedback.Attempt claim = Begin(kind, day);
        string takenOn = "";
        _ = _claims.SendAsync(claim, asked =>
        {
            takenOn = asked.takenOn;
            return Task.FromResult(new GenericEventResponse { ok = true, status = _event });
        });
        Assert.Equal(day, takenOn);
        return claim.RequestId;
    }
}
