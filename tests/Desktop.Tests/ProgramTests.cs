/*
 * Starts the built Desktop program as a process of its own, with a demo script in place of a
 * player, and judges it by its exit code, its standard error and the files it leaves. Run waits
 * for the end and returns code and text, while StartAndSee hands back a game that still plays.
 * Both go through Start, which writes the script into the test's folder. That folder is also the
 * data folder unless a test says otherwise, so a later run in the same test meets what an earlier
 * one left.
 */
using System.Diagnostics;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Xunit;

/// <summary>The program itself, without a display: what it says and leaves behind.</summary>
public sealed class ProgramTests : IDisposable
{
    /// <summary>
    /// The longest wait for a program's end, or for its first picture, before the test fails.
    /// </summary>
    const int LongestMilliseconds = 60_000;

    /// <summary>
    /// xunit makes a new instance for each test case, so no case sees the saves or settings of
    /// another.
    /// </summary>
    readonly TestFolder _folder = new();

    public void Dispose() => _folder.Dispose();

    [Fact]
    public async Task It_plays_on_without_display_sound_and_whole_settings()
    {
        // The JSON breaks off before its value, as after a write that was cut short.
        File.WriteAllText(_folder["settings.json"], "{ \"volume\": ");
        (int code, string said) = await Run("until warrior\nwait 0.2\nshot seen.png\nquit", []);
        Assert.True(code == 0, said);
        Assert.Contains("settings.json can't be used and is kept as settings.json.broken-1", said);
        // The unusable file must survive unchanged under its new name, so that nothing the player
        // had set is lost.
        Assert.Equal("{ \"volume\": ", File.ReadAllText(_folder["settings.json.broken-1"]));
        Assert.True(File.Exists(_folder["seen.png"]));
    }

    [Fact]
    public async Task Drivers_that_do_not_fit_and_a_folder_that_can_not_be_had_end_nothing()
    {
        (int code, string said) = await Run(
            "until warrior\nshot seen.png\nquit",
            ["--data", ""],
            ("SDL_AUDIO_DRIVER", "alsa"),
            ("SDL_VIDEO_DRIVER", "wayland")
        );
        Assert.True(code == 0, said);
        Assert.Contains("nothing will be kept", said);
        // The picture still lands here, because its relative name starts from the working
        // directory, not from the data folder.
        Assert.True(File.Exists(_folder["seen.png"]));
    }

    [Theory]
    [InlineData("quit", "There is no screen \"nowhere\".", "--screen", "nowhere")]
    [InlineData("shot nowhere/seen.png", "play.demo:1: Could not find a part of the path")]
    [InlineData("click Nobody", "play.demo:1: there is no \"Nobody\" to click.")]
    public async Task A_mistake_ends_it_with_a_clear_line(string script, string line, params string[] options)
    {
        (int code, string said) = await Run(script, options);
        Assert.NotEqual(0, code);
        Assert.Contains(line, said);
        // Lines of a .NET stack trace begin like this; a mistake in a script or an option has to
        // be told without one.
        Assert.DoesNotContain("   at ", said);
    }

    [Fact]
    public void Ending_it_from_outside_is_like_closing_the_window()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Programs can't be asked to end there.");
        using Process program = StartAndSee();
        using Process kill = Process.Start("/bin/sh", ["-c", $"kill -TERM {program.Id}"]);
        // The script would still wait for most of a minute, and code 0 shows that the signal led
        // to an orderly end rather than a plain kill.
        Assert.True(program.WaitForExit(LongestMilliseconds));
        Assert.Equal(0, program.ExitCode);
    }

    [Fact]
    public async Task A_second_game_can_not_put_its_older_save_over_that_of_the_first()
    {
        using Process first = StartAndSee();
        // The first game has to end even if an assertion fails, or it would outlive the test.
        try
        {
            (int code, string said) = await Run("quit", []);
            Assert.Equal(1, code);
            // Before it, a library may have complained about the machine.
            Assert.EndsWith("The game is already running.", said.Trim());
        }
        finally
        {
            first.Kill();
            // Kill returns before the process is gone; without this wait the next run could still
            // meet the first game.
            first.WaitForExit();
        }
        // The system has let go of what the killed one held.
        Assert.Equal(0, (await Run("quit", [])).Code);
    }

    [Fact]
    public async Task Who_comes_in_through_the_title_reads_that_his_account_was_damaged()
    {
        const string In = "until PolicyPopup 30\nwait 0.4\nclick Btn(AllAgreeConfirm)\nuntil warrior 30\n";
        File.WriteAllText(_folder["accounts.db"], "no database, but long enough to be taken for one");
        (int code, string said) = await Run(In + "until systemMessageUI/waits 10\nquit", ["--screen", "0.Boot"]);
        // The script itself checks for the message: if systemMessageUI/waits doesn't come within
        // 10 seconds, the demo ends with another code than 0.
        Assert.True(code == 0, said);
    }

    [Fact]
    public async Task It_ends_in_silence()
    {
        string file = _folder["heard.raw"];
        (int code, string said) = await Run(
            "until warrior\nwait 0.5\nquit",
            [],
            ("SDL_AUDIO_DRIVER", "disk"),
            ("SDL_AUDIO_DISK_OUTPUT_FILE", file)
        );
        Assert.True(code == 0, said);
        // The disk driver writes the raw samples to the file instead of playing them, here read as
        // floats.
        ReadOnlySpan<float> heard = MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(file));
        Assert.True(heard.ContainsAnyExceptInRange(-0.01f, 0.01f), "Nothing is heard.");
        // The last 200 samples must be exactly zero: sound that stops at any other value would be
        // cut off in the middle.
        Assert.False(heard[^200..].ContainsAnyExcept(0), "It breaks off.");
    }

    [Fact]
    public async Task A_sound_server_that_hangs_keeps_nobody_from_playing()
    {
        Assert.SkipUnless(NativeLibrary.TryLoad("libpulse.so.0", out _), "Sound has no such server here.");
        // It takes calls, and never answers.
        using var server = new Socket(AddressFamily.Unix, SocketType.Stream, ProtocolType.Unspecified);
        server.Bind(new UnixDomainSocketEndPoint(_folder["sound"]));
        server.Listen();
        // The time covers the whole run, start and one second of waiting included, so the limit
        // below leaves room for a slow machine but not for a single unanswered call.
        long begun = Stopwatch.GetTimestamp();
        (int code, string said) = await Run(
            "until warrior\nwait 1\nquit",
            [],
            ("SDL_AUDIO_DRIVER", "pulseaudio"),
            ("PULSE_SERVER", $"unix:{_folder["sound"]}")
        );
        Assert.True(code == 0, said);
        // It would wait half a minute for each answer.
        Assert.InRange(Stopwatch.GetElapsedTime(begun).TotalSeconds, 0, 20);
    }

    /// <summary>
    /// The runtime trusts its notes of an earlier start: where a bad disk has changed a name in them, the program ends
    /// before it shows anything.
    /// </summary>
    [Fact]
    public async Task What_a_start_has_noted_is_used_again_only_if_there_was_a_picture()
    {
        string note = _folder["start.known"];
        // With a single core the runtime notes nothing.
        bool isNoting = Environment.ProcessorCount > 1;
        await Run("until warrior\nquit", []);
        Assert.Equal(isNoting, File.Exists(note));
        // This start fails before any picture, so it must also remove the note that the run before
        // it left.
        await Run("quit", ["--screen", "nowhere"]);
        Assert.False(File.Exists(note));
        await Run("until warrior\nquit", []);
        Assert.Equal(isNoting, File.Exists(note));
    }

    async Task<(int Code, string Said)> Run(
        string script,
        string[] options,
        params (string Name, string Value)[] surroundings
    )
    {
        using Process program = Start(script, options, surroundings);
        // Nobody needs the other stream, but a full one would hold the program up.
        program.OutputDataReceived += static (_, _) => { };
        program.BeginOutputReadLine();
        // Reading begins before the wait for the end, as a full error stream would block the
        // program too.
        Task<string> said = program.StandardError.ReadToEndAsync();
        Task ended = program.WaitForExitAsync();
        bool hasEnded = await Task.WhenAny(ended, Task.Delay(LongestMilliseconds)) == ended;
        if (!hasEnded)
            program.Kill();
        // After a kill the stream closes as well, so this ends in both cases and the failure below
        // can quote what was said.
        string text = await said;
        Assert.True(hasEnded, $"It doesn't end by itself: {text}");
        return (program.ExitCode, text);
    }

    /// <summary>A game that has shown its first picture, and plays on.</summary>
    Process StartAndSee()
    {
        // The long wait keeps the game alive while the test acts on it. The folder must not hold a
        // seen.png yet, or the game would count as seen at once.
        Process program = Start("until warrior\nshot seen.png\nwait 60", []);
        string picture = _folder["seen.png"];
        // A program that ends early stops the wait, so a crash doesn't cost the full minute.
        SpinWait.SpinUntil(() => File.Exists(picture) || program.HasExited, LongestMilliseconds);
        bool isSeen = File.Exists(picture);
        // The caller gets no process when the assertion fails, so it has to be ended here.
        if (!isSeen)
            program.Kill();
        Assert.True(isSeen, "Nothing is seen.");
        return program;
    }

    Process Start(string script, string[] options, params (string Name, string Value)[] surroundings)
    {
        File.WriteAllText(_folder["play.demo"], script);
        // The test's own options come last, so that a second --data can replace the one given
        // here.
        var start = new ProcessStartInfo(
            Path.Combine(AppContext.BaseDirectory, OperatingSystem.IsWindows() ? "Desktop.exe" : "Desktop"),
            ["--demo", "play.demo", "--data", _folder.FullPath, "--locale", "en", .. options]
        )
        {
            WorkingDirectory = _folder.FullPath,
            RedirectStandardError = true,
            RedirectStandardOutput = true,
        };
        // Without these no window can open on the desktop of whoever runs the tests. The test's
        // own variables follow and may set anything again.
        foreach (string display in new[] { "DISPLAY", "WAYLAND_DISPLAY" })
            start.Environment.Remove(display);
        foreach ((string name, string value) in surroundings)
            start.Environment[name] = value;
        return Process.Start(start) ?? throw new InvalidOperationException("The game could not be started.");
    }
}
