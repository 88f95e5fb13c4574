using System.Collections;
using Engine;

namespace OutGame.Backend;

/// <summary>Nobody rings at a desktop when there are news and letters. So they are asked for anew with each day, and when the server has other content.</summary>
public sealed class ServerChanges : Component
{
    const float CheckSeconds = 60;

    /// <summary>What was read before is of no use.</summary>
    public static void Tell()
    {
        NoticeService.InvalidateAndStalePreload();
        MailService.InvalidateInboxCachePublic();
    }

    protected override void Started() => Run(Co_WatchDays());

    static IEnumerator Co_WatchDays()
    {
        for (long end = EndOfDay(); ;)
        {
            yield return Wait.RealSeconds(CheckSeconds);
            if (DailyResetPolicy.NowUtcMs < end) continue;
            end = EndOfDay();
            Tell();
        }

        static long EndOfDay() => DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, legacyResetHour: 0);
    }
}
