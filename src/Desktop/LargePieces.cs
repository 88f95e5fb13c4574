using System.Runtime.InteropServices;

/// <summary>
/// Where no graphics card draws, all pictures lie in the game's own memory, and the first one is seen sooner if that comes in large pieces.
/// Linux wants to know it before a program begins, so the game begins once more; ./play has said it already.
/// </summary>
static unsafe partial class LargePieces
{
    const string Setting = "GLIBC_TUNABLES";

    public static void Ask()
    {
        if (!OperatingSystem.IsLinux() || Environment.GetEnvironmentVariable(Setting) is not null || Directory.Exists("/dev/dri")) return;
        byte[] words = File.ReadAllBytes("/proc/self/cmdline");
        fixed (byte* word = words)
        {
            var arguments = new List<nint>();
            for (int i = 0; i < words.Length; i++)
                if (i == 0 || words[i - 1] == 0) arguments.Add((nint)(word + i));
            arguments.Add(0);
            if (SetEnvironment(Setting, "glibc.malloc.hugetlb=1", 1) != 0) return;
            // Comes back only if it fails, and then the game goes on as it is.
            fixed (nint* all = CollectionsMarshal.AsSpan(arguments)) Begin("/proc/self/exe", all);
        }
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetEnvironment(string name, string value, int replaces);

    [LibraryImport("libc", EntryPoint = "execv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Begin(string program, nint* arguments);
}
