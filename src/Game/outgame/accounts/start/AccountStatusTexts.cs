using System.Globalization;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Why an account may not play, in the player's words.</summary>
public static class AccountStatusTexts
{
    const string Paragraph = "\n\n";

    public static bool IsBlocked(string? status) => status is AccountStatusValues.Banned or AccountStatusValues.Suspended or AccountStatusValues.Deleted;

    public static (string Title, string Body) Of(AuthRuntimeContext account) => account.AccountStatus switch
    {
        AccountStatusValues.Banned => (Get("UI_Account_Banned_Title", "계정 이용 제한"),
            Get("UI_Account_Banned_Info", "이 계정은 운영 정책 위반으로 인해 게임 이용이 제한되었습니다.") + Line("\n", "account.contact", "문의가 필요한 경우 고객센터로 연락해 주세요.\n{0}", account.AccountContact) + Reason(account)),
        AccountStatusValues.Suspended => (Get("UI_Account_Suspended_Title", "계정 이용 일시 제한"),
            Get("UI_Account_Suspended_Info", "이 계정은 일정 기간 동안 게임 이용이 제한되었습니다.") + Line("\n", "UI_Account_SuspensionEnds_Format", "이용 제한 종료: {0}", Told(account.SuspendedUntil)) + Reason(account)),
        AccountStatusValues.DeletionRequested => (Get("UI_Account_DeletionRequested_Title", "계정 삭제 요청 중"),
            Get("UI_Account_DeletionRequested_Info", "현재 계정은 삭제 요청 상태입니다.") + Line("\n", "UI_Account_DeletionScheduled_Format", "삭제 예정: {0}", Told(account.DeletionScheduledAt))
            + Paragraph + Get("UI_Account_DeletionWarning_Info", "유예 기간이 지나면 계정과 게임 데이터가 영구 삭제됩니다.\n계정 삭제 요청을 취소하시겠습니까?")),
        AccountStatusValues.Deleted => (Get("UI_Account_Deleted_Title", "삭제된 계정"), Get("UI_Account_Deleted_Info", "이 계정은 삭제되었습니다.\n앱을 다시 실행해 새 계정으로 시작해 주세요.")),
        _ => (Get("UI_Account_StatusUnknown_Title", "계정 상태 확인 필요"), Get("UI_Account_StatusUnknown_Info", "계정 상태를 확인하지 못했습니다. 잠시 후 다시 시도해 주세요.")),
    };

    /// <summary>When it ends; null when nobody has said so.</summary>
    public static string? Deletion(string? scheduledAt) => Line("", "UI_Account_DeletionScheduled_Format", "삭제 예정: {0}", Told(scheduledAt)) is { Length: > 0 } line ? line : null;

    static string Reason(AuthRuntimeContext account) => Line(Paragraph, "UI_Account_Reason_Format", "사유: {0}", account.AccountStatusReason);

    static string Line(string before, string key, string fallback, string? value) => string.IsNullOrEmpty(value) ? "" : before + UiLocalizationHelper.OxLocFormatOrFallback(key, fallback, value);

    /// <summary>The server tells moments; a player reads the clock on his wall. What is none of either is shown as it came, but it can't draw anything.</summary>
    static string? Told(string? time) => DateTimeOffset.TryParse(time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset moment)
        ? string.Create(Engine.Texts.Writing, $"{Local(moment):d} {Local(moment):HH:mm}") : time?.Replace('<', '‹');

    static DateTimeOffset Local(DateTimeOffset moment) => TimeZoneInfo.ConvertTime(moment, Engine.Game.Current.Clock.LocalTimeZone);

    static string Get(string key, string fallback) => UiLocalizationHelper.LocOrFallback(key, fallback);
}
