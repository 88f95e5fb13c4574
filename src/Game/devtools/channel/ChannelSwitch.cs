/*
 * Sends a request for a channel change and turns its answer into words on a badge. Ask starts
 * Toggle, which waits for the server and hands a granted channel to ReleaseChannelContext. Flash
 * then puts a message on the badge for some seconds, after which ShowChannel takes the badge back.
 * Both write to the same badge, and _flash decides between them.
 */
using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Asks the server for another release channel, one request at a time, and shows the answer on a badge. In the players'
/// own channel the badge is hidden.
/// </summary>
sealed class ChannelSwitch
{
    const string Disabled = "SELF_CHANNEL_TOGGLE_DISABLED";
    const float AskingSeconds = 6,
        AnswerSeconds = 2.5f,
        FailureSeconds = 3;

    readonly Component _owner;
    readonly SceneObject _badge;
    readonly Text _label;
    Routine? _flash;
    bool _isAsking;

    public ChannelSwitch(Component owner, Template badge)
    {
        _owner = owner;
        _badge = badge.Copy(owner.Object);
        _label = _badge.NeedInChildren<Text>();
        ReleaseChannelContext.OnChannelChanged += ShowChannel;
        ShowChannel();
    }

    /// <summary>Hidden while a picture is taken.</summary>
    public Canvas Badge => _badge.Need<Canvas>();

    public void Ask()
    {
        if (!_isAsking)
            Toggle().Watch("asking for another release channel");
    }

    async Task Toggle()
    {
        // Set before the first await, so a second Ask finds it true and is dropped, not queued.
        // The finally block clears it even if the request throws, or else no later Ask would get
        // through.
        _isAsking = true;
        Flash(AskingSeconds, "channel.asking");
        Log.Info($"[DevTopicUnlock] asking for another channel than {ReleaseChannelContext.Channel}");
        ServerAnswer<OpsSetMyReleaseChannelResponse> answer;
        try
        {
            answer = await BackendClient.Ask(BackendClients.Auth.SetMyReleaseChannelAsync(_owner.Lifetime));
        }
        finally
        {
            _isAsking = false;
        }
        if (answer.Granted is { } now)
        {
            // Comes before the message, which reads the channel back from the context.
            ReleaseChannelContext.ApplyFromDto(new() { playerId = now.uid, releaseChannel = now.releaseChannel });
            Flash(AnswerSeconds, "channel.now", ReleaseChannelContext.Channel);
            Log.Info($"[DevTopicUnlock] release channel {now.previous}→{now.releaseChannel}");
        }
        else if (answer.Problem is null)
            Fail(AnswerSeconds, "channel.refused", "the server has refused without a reason");
        else if (answer.Problem is BackendApiException refusal && IsSwitchedOff(refusal))
            Fail(FailureSeconds, "channel.disabled", "the server lets nobody into the developers' channel");
        else
            Fail(FailureSeconds, "channel.failed", $"the channel stays as it is: {answer}");
    }

    /// <summary>Some servers give this reason only in the text of their answer.</summary>
    static bool IsSwitchedOff(BackendApiException refusal) =>
        refusal.Code switch
        {
            Disabled => true,
            "FAILED_PRECONDITION" => refusal.RawBody.Contains(Disabled, StringComparison.OrdinalIgnoreCase),
            _ => false,
        };

    void Fail(float seconds, string text, string reason)
    {
        Flash(seconds, text);
        Log.Warning($"[DevTopicUnlock] {reason}");
    }

    void Flash(float seconds, string text, params object?[] values)
    {
        // An older routine left running would end the newer message too early: an answer that
        // comes 5 seconds after asking would vanish 1 second later, when the 6 seconds of the
        // first message are over.
        _flash?.Stop();
        _badge.IsOn = true;
        _label.Show(text, values);
        _flash = _owner.Run(Co_Flash());

        IEnumerator Co_Flash()
        {
            yield return Wait.RealSeconds(seconds);
            // Has to come before ShowChannel, which does nothing while this is set.
            _flash = null;
            ShowChannel();
        }
    }

    void ShowChannel()
    {
        // A change of channel during a message isn't lost, since the routine calls this method at
        // its end and the channel is read afresh.
        if (_flash is not null)
            return;
        _badge.IsOn = ReleaseChannelContext.Channel != "live";
        _label.Value = ReleaseChannelContext.Channel.ToUpperInvariant();
    }
}
