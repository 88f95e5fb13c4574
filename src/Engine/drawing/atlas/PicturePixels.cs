using System.IO.Compression;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>
/// The pixels of all baked pictures. Their pages exist nowhere as a whole: a piece is unpacked by itself when it is
/// first seen, and its place on its page only says which one it is. So pictures that are never seen cost nothing.
/// </summary>
public sealed class PicturePixels : IDisposable
{
    public const string FileName = "pictures.pixels";

    /// <summary>Pieces begin at whole cells of their page, and no two share one.</summary>
    public const int Cell = 32;
    const int CellsAcross = ISurface.PageSize / Cell;

    readonly SafeFileHandle _file;
    readonly (PixelPiece Piece, long Start, int Length)[] _pieces;

    // For each page and cell the number of the piece there plus one; 0 where there is none.
    readonly ushort[]?[] _byCell = new ushort[byte.MaxValue + 1][];

    public PicturePixels(string baked)
    {
        string path = Path.Combine(baked, FileName);
        using (var reader = new BinaryReader(File.OpenRead(path)))
        {
            _pieces = new (PixelPiece, long, int)[reader.ReadInt32()];
            for (int i = 0; i < _pieces.Length; i++)
                _pieces[i] = (
                    new(
                        reader.ReadByte(),
                        reader.ReadUInt16(),
                        reader.ReadUInt16(),
                        reader.ReadUInt16(),
                        reader.ReadUInt16()
                    ),
                    0,
                    reader.ReadInt32()
                );
            long start = reader.BaseStream.Position;
            for (int i = 0; i < _pieces.Length; i++)
            {
                _pieces[i].Start = start;
                start += _pieces[i].Length;
            }
            if (start != reader.BaseStream.Length)
                throw new InvalidDataException($"{FileName} was cut off.");
        }
        for (int i = 0; i < _pieces.Length; i++)
        {
            PixelPiece piece = _pieces[i].Piece;
            ushort[] cells = _byCell[piece.Page] ??= new ushort[CellsAcross * CellsAcross];
            for (int y = piece.Y / Cell; y * Cell < piece.Y + piece.Height; y++)
                cells.AsSpan(y * CellsAcross + piece.X / Cell, (piece.Width + Cell - 1) / Cell).Fill((ushort)(i + 1));
        }
        _file = File.OpenHandle(path);
    }

    public int Count => _pieces.Length;

    public PixelPiece this[int number] => _pieces[number].Piece;

    /// <summary>The number of the piece around that pixel; null where none lies.</summary>
    public int? Find(int page, int x, int y)
    {
        int found = _byCell[page]?[y / Cell * CellsAcross + x / Cell] ?? 0;
        return found > 0 ? found - 1 : null;
    }

    /// <summary>
    /// Gives the rows of a piece from the top, each pixel as red, green, blue and alpha, with alpha multiplied in.
    /// </summary>
    public void Read(int number, Span<byte> into)
    {
        (PixelPiece piece, long start, int length) = _pieces[number];
        var packed = new byte[length];
        if (RandomAccess.Read(_file, packed, start) != length)
            throw new InvalidDataException($"{FileName} was cut off.");
        using var whole = new DeflateStream(new MemoryStream(packed), CompressionMode.Decompress);
        whole.ReadExactly(into[..piece.Bytes]);
    }

    public static void Write(Stream stream, IReadOnlyList<(PixelPiece Piece, byte[] Pixels)> pieces)
    {
        var packed = new byte[pieces.Count][];
        Parallel.For(0, packed.Length, i =>
        {
            var file = new MemoryStream();
            using (var whole = new DeflateStream(file, CompressionLevel.Optimal, leaveOpen: true))
                whole.Write(pieces[i].Pixels);
            packed[i] = file.ToArray();
        });
        using var writer = new BinaryWriter(stream);
        writer.Write(packed.Length);
        for (int i = 0; i < packed.Length; i++)
        {
            PixelPiece piece = pieces[i].Piece;
            writer.Write(piece.Page);
            writer.Write(piece.X);
            writer.Write(piece.Y);
            writer.Write(piece.Width);
            writer.Write(piece.Height);
            writer.Write(packed[i].Length);
        }
        foreach (byte[] one in packed)
            writer.Write(one);
    }

    public void Dispose() => _file.Dispose();
}

/// <summary>Where the pixels of a piece lie on their page, with the border that keeps neighbours apart.</summary>
public readonly record struct PixelPiece(byte Page, ushort X, ushort Y, ushort Width, ushort Height)
{
    public int Bytes => Width * Height * 4;
}
