using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Receives the messages of the server. Nothing can be pushed to a desktop, so the game asks for them again and again.
/// Messages that only refresh data always count. Whether the desktop shows the others as notifications, the player
/// decides in the settings.
/// </summary>
public sealed class FCMManager : Singleton<FCMManager>
{
    const float PauseSeconds = 30;
    const string DeviceKey = "push_device_id";

    readonly PushTopics _topics = new();
    readonly PushReactions _reactions = new();
    long _lastId;

    /// <summary>Whether the next request follows at once, instead of after the usual pause.</summary>
    bool _isHurried;
    bool _listensMinimised;

    /// <summary>The last request, which may still be under way.</summary>
    Task _asked = Task.CompletedTask;

    /// <summary>Null until the release channel of the account is known.</summary>
    public static string[]? BuildLogicalMailAudienceTopicSnapshot() =>
        ReleaseChannelContext.IsResolved ? [.. PushTopics.Audience] : null;

    /// <summary>
    /// Called when the player may want other messages. The server learns of it at once, or right after a request that
    /// is under way, since that still names what he wanted before.
    /// </summary>
    public void RequestPushDeliverySync() => _isHurried |= !_asked.IsCompleted || !_topics.AreTold;

    /// <summary>
    /// Called when the player moves to another time zone. He gets no more messages that are meant for the old one.
    /// </summary>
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

    /// <summary>
    /// A minimised game takes no steps, so <see cref="Co_Listen"/> stands still. But that is just when the player wants
    /// to be notified.
    /// </summary>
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

    /// <summary>
    /// Asks for new messages, with one request at a time. A call during a request waits for its answer.
    /// </summary>
    Task Ask()
    {
        if (_asked.IsCompleted)
            _asked = AskNow();
        return _asked;
    }

    async Task AskNow()
    {
        _isHurried = false;
        // The player may have answered on the page with the terms, before there was a save.
        if (SaveLoadDataManager.Instance.CanSave)
            PushNotificationConsent.FlushPendingIfAny();
        await _topics.AskRewardTimeZone();
        // The topics are read only now: the player may have said no while the last question was on its way.
        List<string> topics = _topics.Wanted;
        // If the answer is lost, no message is: the next request asks for the same ones again.
        ServerAnswer<PushReceiveResponse> told = await BackendClient.Ask(
            BackendClients.Push.ReceiveAsync(
                new()
                {
                    deviceId = GetOrMakeDeviceId(),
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
            _lastId = message.id;
            _reactions.Take(message.data);
        }
        await PushTopics.ReportAudience(topics.Count > 0);
    }

    /// <summary>The id by which the server knows this device. The first call invents it.</summary>
    static string GetOrMakeDeviceId()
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
