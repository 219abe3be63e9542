using System.Collections;
using System.Reflection;
using Newtonsoft.Json;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    /// <summary>
    /// Reads and writes values inside an object by a path of public member names. For example,
    /// <c>settings/levels-2.reward</c> is the reward of element 2 of the levels. "/" and "." mean the same.
    /// </summary>
    /// <remarks>
    /// Members are looked up in the type that was declared for their owner, so a path can't contain those that only a derived class has. There is one
    /// exception: the member to write is looked up in its owner's actual type.
    /// </remarks>
    public static class Field
    {
        /// <summary>Returns the value at the path, or null if a member doesn't exist or an object along the path is null.</summary>
        public static object? GetFieldContentViaPath(object target, string path)
        {
            object? value = target;
            var type = target.GetType();
            foreach (var step in Steps(path))
            {
                var member = MemberAccessor.Find(type, step);
                if (value == null || member == null) return null;
                value = member.Get(value);
                type = member.Type;
            }
            return value;
        }

        /// <summary>
        /// Sets the value at the path. A string for a member of another type is parsed as JSON. Unknown members are ignored.
        /// </summary>
        public static void SetFieldContentViaPath(object target, string path, object? value) =>
            Set(target, target.GetType(), Steps(path), value);

        private static ArraySegment<string> Steps(string path) => path.Replace('/', '.').Split('.');

        private static void Set(object owner, Type declaredType, ArraySegment<string> steps, object? value)
        {
            if (steps.Count == 1)
            {
                SetMember(owner, steps[0], value);
                return;
            }
            var member = MemberAccessor.Find(declaredType, steps[0]);
            var inner = member?.Get(owner);
            if (member == null || inner == null) return;
            Set(inner, member.Type, steps[1..], value);
            // A value type was modified as a copy, so write it back.
            if (inner.GetType().IsValueType) member.Set(owner, inner);
        }

        private static void SetMember(object owner, string step, object? value)
        {
            var member = MemberAccessor.Find(owner.GetType(), step);
            if (member == null) return;
            var canHoldText = member.Type.IsAssignableFrom(typeof(string));
            if (value is string json && !canHoldText) value = JsonConvert.DeserializeObject(json, member.Type);
            member.Set(owner, value);
        }

        /// <summary>A member, or one element of the list that it contains.</summary>
        private sealed record MemberAccessor(MemberInfo Member, Type Type, int? Index)
        {
            /// <summary>Finds the member for one step of a path, such as "levels", or "levels-2" for an element of the list.</summary>
            public static MemberAccessor? Find(Type owner, string step)
            {
                var name = step.To("-");
                MemberInfo? member = owner.GetField(name);
                member ??= owner.GetProperty(name);
                if (member == null) return null;

                var type = TypeOf(member);
                var elementType = ElementType(type);
                var hasIndex = name != step;
                if (!hasIndex || elementType == null) return new MemberAccessor(member, type, Index: null);
                var index = int.Parse(step.From("-"));
                return new MemberAccessor(member, elementType, index);
            }

            public object? Get(object owner)
            {
                var value = ValueOf(Member, owner);
                return Index is { } index ? ((IList)value!)[index] : value;
            }

            public void Set(object owner, object? value)
            {
                if (Index is { } index) ((IList)ValueOf(Member, owner)!)[index] = value;
                else if (Member is FieldInfo field) field.SetValue(owner, value);
                else ((PropertyInfo)Member).SetValue(owner, value);
            }
        }
    }

    /// <summary>Returns the default value of a type.</summary>
    public static object? GetDefault(Type type) => Array.CreateInstance(type, 1).GetValue(0);

    /// <summary>Whether the type is a generic list, such as <see cref="List{T}"/> or <see cref="IReadOnlyList{T}"/>.</summary>
    public static bool IsList(Type type) => type.Name.Contains("List`");

    internal static Type? ElementType(Type type) => IsList(type) ? type.GetGenericArguments()[0] : type.GetElementType();

    internal static Type TypeOf(MemberInfo member) => member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;

    internal static object? ValueOf(MemberInfo member, object owner) =>
        member is FieldInfo field ? field.GetValue(owner) : ((PropertyInfo)member).GetValue(owner);
}
