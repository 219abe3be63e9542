using System.Globalization;

namespace Varnolo.Debug.Values;

/// <summary>Members of <see cref="SerializedItem"/> that the game doesn't use.</summary>
internal static class SerializedItemExtensions
{
    extension(SerializedItem item)
    {
        public T? Get<T>() => (T?)item.Get();

        /// <summary>Converts the value to another type. If that fails, it becomes a new instance of that type.</summary>
        public void SetType(SerializedType type)
        {
            var value = item.Get();
            var targetType = type.GetUnSerializedType();
            try
            {
                if (targetType != null) item.Set(Convert.ChangeType(value, targetType, CultureInfo.InvariantCulture));
            }
            catch (Exception failure) when (failure is InvalidCastException or FormatException or OverflowException)
            {
                item.Set(Activator.CreateInstance(targetType!));
            }
        }
    }
}
