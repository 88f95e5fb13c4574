using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Server;

/// <summary>
/// Makes sure that no two players have the same name. Names are stored on a ranking board, as a score that is a hash of
/// the name. A player has only one score there, so a new name frees the old one, and so does deleting the account.
/// </summary>
static class TakenNames
{
    const string Names = "display_names";

    public static bool IsFree(Account account, string name)
    {
        (long first, long second) = PlaceOf(name);
        return account.Board(Names).IsFree(first, second);
    }

    public static void Take(Account account, string name)
    {
        (long first, long second) = PlaceOf(name);
        account.Board(Names).Put(first, second, "");
    }

    static (long First, long Second) PlaceOf(string name)
    {
        byte[] mark = SHA256.HashData(Encoding.UTF8.GetBytes(DisplayNames.Normalize(name)));
        return (
            BinaryPrimitives.ReadInt64LittleEndian(mark),
            BinaryPrimitives.ReadInt64LittleEndian(mark.AsSpan(sizeof(long)))
        );
    }
}
