using System.Numerics;
using ImGuiNET;

namespace Varnolo.Debug.Overlay;

/// <summary>The controls used by the overlay's screens. Sizes are in overlay units.</summary>
internal static class Gui
{
    public static readonly Vector4 Red = new(1, .35f, .35f, 1), Green = new(.35f, 1, .35f, 1), Yellow = new(1, .92f, .016f, 1), Blue = new(.45f, .6f, 1, 1),
        Cyan = new(0, 1, 1, 1);

    /// <summary>The flags of a window whose place and size the code determines.</summary>
    public const ImGuiWindowFlags FixedWindow = ImGuiWindowFlags.NoDecoration | ImGuiWindowFlags.NoMove | ImGuiWindowFlags.NoSavedSettings;

    public static void SetStyle(ImGuiStylePtr style)
    {
        // Without rounded corners and anti-aliasing, nearly everything is an axis-aligned rectangle, which is much faster to paint.
        style.AntiAliasedFill = false;
        style.AntiAliasedLines = false;
        style.AntiAliasedLinesUseTex = false;
        style.WindowBorderSize = 0;
        style.ScrollbarSize = 18;
        style.FramePadding = new(8, 5);
        style.ItemSpacing = new(8, 6);
        style.Colors[(int)ImGuiCol.WindowBg] = new(.05f, .06f, .08f, .94f);
    }

    public static void Label(string text, Vector4? color = null)
    {
        if (color is { } tint) ImGui.PushStyleColor(ImGuiCol.Text, tint);
        ImGui.TextUnformatted(text);
        if (color != null) ImGui.PopStyleColor();
    }

    /// <summary>Draws each text on its own line.</summary>
    public static void Lines(params ReadOnlySpan<string> lines) => Label(string.Join('\n', lines));

    public static void Bold(string text, Vector4? color = null)
    {
        ImGui.PushFont(GuiFont.Bold);
        Label(text, color);
        ImGui.PopFont();
    }

    public static void Heading(string text)
    {
        ImGui.PushFont(GuiFont.Heading);
        Label(text);
        ImGui.PopFont();
    }

    /// <summary>Draws text with a fixed character width, so that columns are aligned.</summary>
    public static void Monospace(string text, Vector4? color = null)
    {
        var cell = new Vector2(ImGui.CalcTextSize("0").X, ImGui.GetTextLineHeight());
        var origin = ImGui.GetCursorScreenPos();
        var packedColor = ImGui.ColorConvertFloat4ToU32(color ?? Vector4.One);
        var lines = text.Split('\n');
        for (var row = 0; row < lines.Length; row++)
        {
            for (var column = 0; column < lines[row].Length; column++)
            {
                var character = lines[row][column];
                if (character == ' ') continue;
                ImGui.GetWindowDrawList().AddText(origin + new Vector2(column, row) * cell, packedColor, $"{character}");
            }
        }
        var longestLine = lines.Max(static line => line.Length);
        ImGui.Dummy(new Vector2(longestLine, lines.Length) * cell);
    }

    /// <summary>Draws text that wraps at the edge of the page.</summary>
    public static void Paragraph(string text, Vector4? color = null)
    {
        ImGui.PushTextWrapPos();
        Label(text, color);
        ImGui.PopTextWrapPos();
    }

    public static void Space(float height) => ImGui.Dummy(new(0, height));

    /// <summary>Places the next control to the right of the previous one.</summary>
    public static void Beside() => ImGui.SameLine();

    /// <param name="id">Distinguishes buttons with the same text.</param>
    public static bool Button(string text, float width = 0, bool isEnabled = true, string id = "")
    {
        if (!isEnabled) ImGui.BeginDisabled();
        var isPressed = ImGui.Button(WithId(text, id), new(width, 0));
        if (!isEnabled) ImGui.EndDisabled();
        return isPressed;
    }

    /// <summary>Draws a row of buttons that wraps at the edge of the page. Returns the pressed one.</summary>
    public static T? Buttons<T>(IEnumerable<T> choices, Func<T, string> name)
    {
        var pressed = default(T);
        var right = ImGui.GetWindowPos().X + ImGui.GetWindowContentRegionMax().X;
        var isFirst = true;
        foreach (var choice in choices)
        {
            var width = ImGui.CalcTextSize(name(choice)).X + ImGui.GetStyle().FramePadding.X * 2;
            if (!isFirst && ImGui.GetItemRectMax().X + ImGui.GetStyle().ItemSpacing.X + width <= right) ImGui.SameLine();
            if (Button(name(choice), width)) pressed = choice;
            isFirst = false;
        }
        return pressed;
    }

    /// <summary>Returns whether the value has just been changed.</summary>
    public static bool Toggle(string text, ref bool value, string id = "") => ImGui.Checkbox(WithId(text, id), ref value);

    /// <summary>
    /// Appends an ID, which ImGui doesn't show. It uses the ID to recognise a control whose text changes, and to distinguish controls with the same text.
    /// </summary>
    public static string WithId(string text, string id) => $"{text}###{(id == "" ? text : id)}";

    /// <summary>A text field with its label on the left.</summary>
    public static bool Field(string name, ref string text, float width, int maxCharacters = 256, float nameWidth = 0, bool takesFocus = false)
    {
        ImGui.AlignTextToFramePadding();
        Label(name);
        ImGui.SameLine(nameWidth);
        ImGui.SetNextItemWidth(width);
        if (takesFocus) ImGui.SetKeyboardFocusHere();
        // The buffer's size is in bytes. A character has up to four in UTF-8, and the text ends with a zero.
        if (!ImGui.InputText($"##{name}", ref text, (uint)maxCharacters * 4 + 1, ImGuiInputTextFlags.None)) return false;
        if (text.Length > maxCharacters) text = text[..maxCharacters];
        return true;
    }

    /// <summary>An input field for a whole number.</summary>
    public static bool Number(string name, ref int value, float width = 90)
    {
        ImGui.AlignTextToFramePadding();
        Label(name);
        ImGui.SameLine();
        ImGui.SetNextItemWidth(width);
        return ImGui.InputInt($"##{name}", ref value, 0);
    }

    /// <summary>A list of choices that opens when it's pressed. Returns whether the tester has chosen another one.</summary>
    public static bool Choice(string name, ref string chosen, string[] choices, float width = 180)
    {
        var index = Array.IndexOf(choices, chosen);
        if (!Choice(name, ref index, choices, width)) return false;
        chosen = choices[index];
        return true;
    }

    /// <inheritdoc cref="Choice(string, ref string, string[], float)"/>
    public static bool Choice(string name, ref int chosen, string[] choices, float width = 180)
    {
        ImGui.AlignTextToFramePadding();
        Label(name);
        ImGui.SameLine();
        ImGui.SetNextItemWidth(width);
        return ImGui.Combo($"##{name}", ref chosen, choices, choices.Length);
    }
}
