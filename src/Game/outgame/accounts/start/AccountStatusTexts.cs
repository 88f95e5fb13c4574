/*
 * Turns the account status that the server gave into a title and a body for the player. The body
 * is put together from a fixed text and optional lines, each of which disappears with its
 * separator when its value is empty. Times pass through Told before they are put into a line.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Why an account may not play, in the player's words.</summary>
public static class AccountStatusTexts
{
    const string Paragraph = "\n\n";

    /// <summary>
    /// A requested deletion isn't among these, although Of has a text for it.
    /// </summary>
    public static bool IsBlocked(string status) =>
        status is AccountStatusValues.Banned or AccountStatusValues.Suspended or AccountStatusValues.Deleted;

    /// <summary>
    /// Any status without an arm of its own gets the text for an unknown one, so ask only when
    /// there is something to tell.
    /// </summary>
    public static (string Title, string Body) Of(AuthRuntimeContext account) =>
        account.AccountStatus switch
        {
            AccountStatusValues.Banned => (
                Get("UI_Account_Banned_Title"),
                Get("UI_Account_Banned_Info") + Line("\n", "account.contact", account.AccountContact) + Reason(account)
            ),
            AccountStatusValues.Suspended => (
                Get("UI_Account_Suspended_Title"),
                Get("UI_Account_Suspended_Info")
                    + Line("\n", "UI_Account_SuspensionEnds_Format", Told(account.SuspendedUntil))
                    + Reason(account)
            ),
            AccountStatusValues.DeletionRequested => (
                Get("UI_Account_DeletionRequested_Title"),
                Get("UI_Account_DeletionRequested_Info")
                    + Line("\n", "UI_Account_DeletionScheduled_Format", Told(account.DeletionScheduledAt))
                    + Paragraph
                    + Get("UI_Account_DeletionWarning_Info")
            ),
            AccountStatusValues.Deleted => (Get("UI_Account_Deleted_Title"), Get("UI_Account_Deleted_Info")),
            _ => (Get("UI_Account_StatusUnknown_Title"), Get("UI_Account_StatusUnknown_Info")),
        };

    /// <summary>When the account will be deleted; null when the server hasn't told it.</summary>
    public static string? Deletion(string scheduledAt) =>
        Line("", "UI_Account_DeletionScheduled_Format", Told(scheduledAt)) is { Length: > 0 } line ? line : null;

    /// <summary>
    /// A blank line sets the reason apart; without a reason, that goes too.
    /// </summary>
    static string Reason(AuthRuntimeContext account) =>
        Line(Paragraph, "UI_Account_Reason_Format", account.AccountStatusReason);

    /// <summary>
    /// The check comes before the separator is added, so a null from Told leaves neither a stray
    /// line break nor a format with a hole in it.
    /// </summary>
    static string Line(string before, string key, string? value) =>
        string.IsNullOrEmpty(value) ? "" : before + Game.Of<Texts>().Format(key, value);

    /// <summary>
    /// Shows a moment by the player's own clock. A text that is no moment is shown as it came, but its markup doesn't
    /// count.
    /// </summary>
    static string? Told(string? time) =>
        DateTimeOffset.TryParse(
            time,
            CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal,
            out DateTimeOffset moment
        )
            ? string.Create(Texts.Writing, $"{Local(moment):d} {Local(moment):HH:mm}")
            : time?.Replace('<', '‹');

    /// <summary>
    /// The date can change with the hour: 20:00 UTC on the 1st is 05:00 on the 2nd in a zone nine
    /// hours ahead. That is why Told converts for both halves.
    /// </summary>
    static DateTimeOffset Local(DateTimeOffset moment) =>
        TimeZoneInfo.ConvertTime(moment, Game.Current.Clock.LocalTimeZone);

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
