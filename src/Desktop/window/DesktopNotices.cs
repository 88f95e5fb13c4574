using Engine;
using Tmds.DBus.Protocol;

/// <summary>Shows notices through the notification service of a Linux desktop, if there is one.</summary>
static class DesktopNotices
{
    const string Service = "org.freedesktop.Notifications",
        Place = "/org/freedesktop/Notifications";
    const int UsualTime = -1;

    public static bool HavePlace => DBusAddress.Session is { Length: > 0 };

    public static async Task Show(string program, string title, string text)
    {
        try
        {
            using var line = new DBusConnection(DBusAddress.Session!); // Callers ask HavePlace first.
            await line.ConnectAsync();
            await line.CallMethodAsync(Write(line, program, title, text));
        }
        catch (Exception problem) when (problem is DBusConnectionException or DBusErrorReplyException)
        {
            Log.Info($"[desktop] no notice was shown: {problem.Message}");
        }
    }

    static MessageBuffer Write(DBusConnection line, string program, string title, string text)
    {
        using MessageWriter writer = line.GetMessageWriter();
        // The last text lists the types of all that is written below, as D-Bus calls them.
        writer.WriteMethodCallHeader(Service, Place, Service, "Notify", "susssasa{sv}i");
        writer.WriteString(program);
        // 0 replaces no earlier notice.
        writer.WriteUInt32(0);
        writer.WriteString(Path.Combine(PictureBook.FindFolder(), "icon.png"));
        writer.WriteString(title);
        // Some desktops read tags in the text.
        writer.WriteString(
            text.Replace("&", "&amp;", StringComparison.Ordinal).Replace("<", "&lt;", StringComparison.Ordinal)
        );
        writer.WriteArray(Array.Empty<string>());
        writer.WriteDictionary(new Dictionary<string, VariantValue>());
        writer.WriteInt32(UsualTime);
        return writer.CreateMessage();
    }
}
