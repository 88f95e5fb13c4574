using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Asks for another release channel, one request at a time, and shows the answer. Only players have no badge.</summary>
sealed class ChannelSwitch
{
    const string Disabled = "SELF_CHANNEL_TOGGLE_DISABLED";
    const float AskingSeconds = 6, AnswerSeconds = 2.5f, FailureSeconds = 3;

    readonly Component _owner;
    readonly SceneObject _badge;
    readonly Text _label;
    Routine? _flash;
    bool _isAsking;

    public ChannelSwitch(Component owner, Template badge)
    {
        (_owner, _badge) = (owner, badge.Copy(owner.Object));
        _label = _badge.GetInChildren<Text>(alsoInactive: true) ?? throw new InvalidOperationException($"{badge} has no text.");
        ReleaseChannelContext.OnChannelChanged += ShowChannel;
        ShowChannel();
    }

    /// <summary>Who takes a picture hides it.</summary>
    public Canvas? Badge => _badge.Get<Canvas>();

    public void Ask()
    {
        if (!_isAsking) Toggle().Watch("asking for another release channel");
    }

    async Task Toggle()
    {
        _isAsking = true;
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        Flash(AskingSeconds, "channel.asking");
        Log.Info($"[DevTopicUnlock] release channel 토글 요청 (current={ReleaseChannelContext.Channel})");
        try
        {
            OpsSetMyReleaseChannelResponse? answer = await BackendClients.Auth.SetMyReleaseChannelAsync(_owner.Lifetime);
            if (account != AccountScopedCacheCoordinator.CurrentGeneration) return;
            if (answer is not { ok: true })
            {
                Fail(AnswerSeconds, "channel.refused", "채널 토글 응답 ok=false/null");
                return;
            }
            ReleaseChannelContext.ApplyFromDto(new() { playerId = answer.uid, releaseChannel = answer.releaseChannel });
            Flash(AnswerSeconds, "channel.now", ReleaseChannelContext.Channel);
            Log.Info($"[DevTopicUnlock] release channel {answer.previous}→{answer.releaseChannel}");
        }
        catch (BackendApiException refusal) when (refusal.Code == Disabled || refusal.Code == "FAILED_PRECONDITION" && refusal.RawBody.Contains(Disabled, StringComparison.OrdinalIgnoreCase))
        {
            Fail(FailureSeconds, "channel.disabled", "dev 승격이 현재 채널에서 비활성. 강등(→live)만 가능.");
        }
        catch (BackendApiException refusal) { Fail(FailureSeconds, "channel.failed", $"채널 토글 API 실패: code={refusal.Code} status={refusal.HttpStatus}"); }
        catch (Exception problem) when (problem is not OperationCanceledException) { Fail(FailureSeconds, "channel.failed", $"채널 토글 실패: {problem.GetType().Name}: {problem.Message}"); }
        finally { _isAsking = false; }
    }

    void Fail(float seconds, string text, string reason)
    {
        Flash(seconds, text);
        Log.Warning($"[DevTopicUnlock] {reason}");
    }

    void Flash(float seconds, string text, params object?[] values)
    {
        _flash?.Stop();
        _badge.IsOn = true;
        _label.Show(text, values);
        _flash = _owner.Run(Co_Flash());

        System.Collections.IEnumerator Co_Flash()
        {
            yield return Wait.RealSeconds(seconds);
            _flash = null;
            ShowChannel();
        }
    }

    void ShowChannel()
    {
        if (_flash is not null) return;
        _badge.IsOn = ReleaseChannelContext.Channel != "live";
        _label.Value = ReleaseChannelContext.Channel.ToUpperInvariant();
    }
}
