using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Hears of what happens on the server while somebody plays. Nobody can ring at a desktop, so it asks. What only
/// refreshes the game reaches everybody; what the desktop shows in words, the player decides in the settings.
/// </summary>
public sealed class FCMManager : Singleton<FCMManager>
{
    const float PauseSeconds = 30;
    const string DeviceKey = "push_device_id";

    readonly PushTopics _topics = new();
    readonly PushReactions _reactions = new();
    long _lastId;
    bool _isHurried,
        _listensMinimised;
    Task _asked = Task.CompletedTask;

    /// <summary>Null before it is known for whom the account is meant.</summary>
    public static string[]? BuildLogicalMailAudienceTopicSnapshot() =>
        ReleaseChannelContext.IsResolved ? [.. PushTopics.Audience] : null;

    static string DeviceId
    {
        get
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            if (!store.Has(DeviceKey))
            {
                store.SetText(DeviceKey, $"{Guid.NewGuid():N}");
                store.FlushSoon();
            }
            return store.GetText(DeviceKey);
        }
    }

    /// <summary>
    /// The player may have decided something else. The server hears it at once, or after the question that is under way
    /// and still says what he wanted before.
    /// </summary>
    public void RequestPushDeliverySync() => _isHurried |= !_asked.IsCompleted || !_topics.AreTold;

    /// <summary>The player moves to another time zone, and hears nothing more that is meant for the old one.</summary>
    public void CleanupTrackedRewardTimeZoneTopicAfterChangeRequest()
    {
        _topics.TakeRewardTimeZone("");
        RequestPushDeliverySync();
    }

    protected override void Enabled()
    {
        ReleaseChannelContext.OnChannelChanged += RequestPushDeliverySync;
        Game.Of<Texts>().Changed += RequestPushDeliverySync;
        Game.Application.Paused += ListenMinimised;
    }

    protected override void Started() => Run(Co_Listen());

    protected override void Update() => _reactions.OpenWaitingLink();

    protected override void Disabled()
    {
        ReleaseChannelContext.OnChannelChanged -= RequestPushDeliverySync;
        Game.Of<Texts>().Changed -= RequestPushDeliverySync;
        Game.Application.Paused -= ListenMinimised;
    }

    IEnumerator Co_Listen()
    {
        while (true)
        {
            yield return Wait.Until(static () => AuthManager.Instance.IsServerSessionReady);
            yield return Ask();
            yield return Wait.While(() => !_isHurried, PauseSeconds);
        }
    }

    /// <summary>A minimised game takes no steps, but that is when the player wants to be told.</summary>
    void ListenMinimised()
    {
        if (!_listensMinimised)
            Listen().Watch("listening while the game is minimised");

        async Task Listen()
        {
            _listensMinimised = true;
            try
            {
                while (Game.Application.IsPaused)
                {
                    await Task.Delay(TimeSpan.FromSeconds(PauseSeconds), Clock, Lifetime);
                    if (
                        Game.Application.IsPaused
                        && PushNotificationConsent.IsDeliveryEnabled
                        && AuthManager.Instance.IsServerSessionReady
                    )
                        await Ask();
                }
            }
            finally
            {
                _listensMinimised = false;
            }
        }
    }

    /// <summary>One question at a time: whoever comes meanwhile waits for its answer.</summary>
    Task Ask()
    {
        if (_asked.IsCompleted)
            _asked = AskNow();
        return _asked;
    }

    async Task AskNow()
    {
        _isHurried = false;
        // The player may have answered beside the terms, when there was no save yet.
        if (SaveLoadDataManager.Instance.CanSave)
            PushNotificationConsent.FlushPendingIfAny();
        await _topics.AskRewardTimeZone();
        // The topics are read only now: the player may have said no while the last question was on its way.
        List<string> topics = _topics.Wanted;
        // Without an answer the server is asked again soon, and then it tells all messages.
        ServerAnswer<PushReceiveResponse> told = await BackendClient.Ask(
            FirebasePushBackendClient.Instance.ReceiveAsync(
                new()
                {
                    deviceId = DeviceId,
                    topics = topics,
                    lastId = _lastId,
                },
                CancellationToken.None
            )
        );
        if (told.Granted is not { } answer)
            return;
        PushTopics.Remember(topics);
        foreach (PushMessage message in answer.messages)
        {
            _lastId = Math.Max(_lastId, message.id);
            _reactions.Take(message.data);
        }
        await PushTopics.ReportAudience(topics.Count > 0);
    }
}
